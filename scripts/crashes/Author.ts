import { rename } from "node:fs/promises";
import { readBook } from "../../e2e/readBook";
import type { Chance } from "../writing/Chance";
import type { Program, Seat } from "./Program";
import { ACCOUNT, Service } from "./Service";
import { measureStory, story } from "./story";

const TITLE = "The story";
/** Faster than the page can paint. */
const LETTERS_AT_ONCE = 8;
export const MOST_LOST_MS = 2000;
/** What no crash is, and must not cost more either. */
export const MISHAPS = ["data cleared", "clock set back", "folder away"] as const;
export type Mishap = (typeof MISHAPS)[number];

/** Types one endless story, and knows when each letter was typed and how much of it was saved. */
export class Author {
  /** Of the text, in letters. */
  length = 0;
  private saved = 0;
  /** By the place in the story. */
  private readonly typedAt: number[] = [];
  private bookId = "";
  private seat?: Seat;

  constructor(
    private readonly program: Program,
    private readonly chance: Chance,
  ) {}

  /** The book has `length` letters before the first is typed. */
  async begin(length: number): Promise<void> {
    const service = await this.findService(await this.program.sitDown());
    this.bookId = await service.addBook(TITLE, story(length));
    this.length = length;
    this.saved = length;
  }

  /** Opens the book, and answers how many ms the first letter had been there that is missing. */
  async openBook(killedAt: number): Promise<number> {
    const seat = await this.program.sitDown();
    const { page, keyboard } = seat;
    const open = page.getByRole("row", { name: TITLE }).getByRole("button", { name: "Open" });
    const email = page.getByRole("textbox", { name: "Email" });
    await open.or(email).waitFor({ timeout: 60_000 });
    if (await email.isVisible()) {
      await email.fill(ACCOUNT.email);
      await page.getByLabel("Password", { exact: true }).fill(ACCOUNT.password);
      await page.getByLabel("Password", { exact: true }).press("Enter");
    }
    await open.click();
    await page.locator(".layout-line").first().waitFor({ timeout: 60_000 });
    // What follows the first pages comes a moment later.
    const patienceEnds = Date.now() + 60_000;
    while ((await readBook(page)).length < this.saved && Date.now() < patienceEnds)
      await page.waitForTimeout(100);
    this.seat = seat;

    const typed = this.length;
    this.length = measureStory("The open book", await readBook(page));
    if (this.length < this.saved) {
      throw new Error(`The book has ${this.length} letters, but ${this.saved} had been saved.`);
    }
    await this.checkVersions(seat);
    await keyboard.press("Control+End");
    // The last letters may have come while the killing was under way.
    return this.length < typed ? Math.max(killedAt - (this.typedAt[this.length] ?? 0), 0) : 0;
  }

  /** Until the page is killed. Now and then a version is saved, or a pause lets the text be uploaded. */
  async write(): Promise<void> {
    const { page } = this.seat!;
    for (;;) {
      await this.type();
      const chance = this.chance.share();
      if (chance < 0.005) await page.waitForTimeout(this.chance.count(5000));
      else if (chance < 0.01) await this.saveVersion();
    }
  }

  /** Happens behind the back of a page that has unsent words. */
  async suffer(mishap: Mishap): Promise<void> {
    await this.type();
    const { page } = this.seat!;
    await page.waitForTimeout(this.chance.count(3000));
    if (mishap === "data cleared") await clearData(page);
    else if (mishap === "clock set back") await page.evaluate(setClockBack);
    else await this.missFolder();
  }

  private async type(): Promise<void> {
    const { keyboard } = this.seat!;
    const letters = story(this.length + LETTERS_AT_ONCE).slice(this.length);
    await Promise.all(
      Array.from(letters, (letter) => keyboard.press(letter === "\n" ? "Enter" : letter)),
    );
    const now = Date.now();
    for (const _ of letters) this.typedAt[this.length++] = now;
  }

  private async saveVersion(answer = "Saved as"): Promise<void> {
    const { page } = this.seat!;
    await page.getByRole("button", { name: "Save", exact: true }).click();
    await page.getByRole("button", { name: "Save version" }).click();
    await page.getByText(answer).first().waitFor();
    if (answer === "Saved as") this.saved = this.length;
    await page.getByRole("button", { name: "Close" }).click();
  }

  /** The service refuses the text, and has to get it when the folder is back. */
  private async missFolder(): Promise<void> {
    const folder = await this.program.findFolder(this.bookId);
    await rename(folder, `${folder} away`);
    try {
      await this.saveVersion("There is no such book on your shelf.");
    } finally {
      await rename(`${folder} away`, folder);
    }
    await this.seat!.page.getByText("Draft synced").waitFor();
  }

  private async checkVersions(seat: Seat): Promise<void> {
    const service = await this.findService(seat);
    const versions = await service.readVersions(this.bookId);
    const lengths = versions.map(({ name, text }) => measureStory(`Version "${name}"`, text));
    if (this.saved > Math.max(...lengths, 0)) throw new Error("The last saved version is missing.");
  }

  private async findService({ page }: Seat): Promise<Service> {
    return Service.signIn(await page.evaluate(() => window.QUILLDESK_SERVICE_URL ?? ""));
  }
}

async function clearData(page: Seat["page"]): Promise<void> {
  const window = "page" in page ? page.page() : page;
  const session = await window.context().newCDPSession(window);
  const { origin } = new URL(page.url());
  await session.send("Storage.clearDataForOrigin", { origin, storageTypes: "all" });
}

function setClockBack(): void {
  const { now } = Date;
  Date.now = () => now() - 3_600_000;
}
