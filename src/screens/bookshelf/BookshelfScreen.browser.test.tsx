/*
 * Renders the whole bookshelf screen in the browser against a faked fetch. openShelf hands the
 * path and method of each request to the test's own function, and laterAnswer gives a promise that
 * the test settles when it likes, so that the time between request and answer can be looked at.
 */
import "../../ui/theme.css";
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openRoot } from "../../ui/rootFixture";
import { BookshelfScreen } from "./BookshelfScreen";

/**
 * Locators search anew at each use, so they can be made before anything is rendered.
 */
const waiting = page.getByText("Loading your bookshelf…");
const tides = page.getByRole("rowheader", { name: "Tides" });

beforeEach(() => {
  vi.spyOn(console, "error").mockReturnValue();
  vi.spyOn(console, "warn").mockReturnValue();
});

test("the shelf makes way while a book is made, and comes back when that fails", async () => {
  const { promise, answer } = laterAnswer();
  await openShelf((path, method) => {
    // Stays open until answer is called below, which leaves time to see the shelf gone.
    if (method === "POST") return promise;
    if (path === "/api/books") return [{ id: "1", title: "Tides", fileName: "tides.docx" }];
    return path.startsWith("/api/books/") ? {} : [];
  });
  await expect.element(tides).toBeVisible();
  await page.getByRole("button", { name: "New" }).click();
  await userEvent.keyboard("Storms{Enter}");
  await expect.element(waiting).toBeVisible();
  await expect.element(tides).not.toBeInTheDocument();
  answer(new Response("The disk is full", { status: 507 }));
  await expect.element(tides).toBeVisible();
  await expect.element(waiting).not.toBeInTheDocument();
});

test("without the service, what this computer knows stays", async () => {
  // Each request needs a Response of its own, as a body can be read only once.
  await openShelf(() => new Response("", { status: 503 }));
  await expect.element(page.getByRole("button", { name: "Try again" })).toBeVisible();
  await expect.element(page.getByText("App usage")).toBeVisible();
  // hasService is true until the shelf has an error, so this is asked after "Try again" has
  // appeared.
  await expect.element(page.getByText("Activity")).not.toBeInTheDocument();
});

async function openShelf(answer: (path: string, method: string) => unknown) {
  vi.stubGlobal("fetch", async (address: string, { method = "GET" }: RequestInit = {}) => {
    const answered = await answer(new URL(address).pathname, method);
    // A Response passes as it is, so that a test can choose the status. Other values become JSON
    // with status 200.
    return answered instanceof Response ? answered : Response.json(answered);
  });
  const { root } = await openRoot(1400);
  root.render(
    <BookshelfScreen
      token="a token"
      userEmail="ruth@example.org"
      user={{ email: "ruth@example.org" }}
      onBookSelected={() => {}}
      onLogout={() => {}}
      onOpenSettings={() => {}}
      onDismissOpenWithError={() => {}}
      onDismissDeepLinkError={() => {}}
    />,
  );
}

function laterAnswer() {
  // The Promise constructor calls its function at once, so answer is already the real resolve when
  // it is returned.
  let answer: (response: Response) => void = () => {};
  const promise = new Promise<Response>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}
