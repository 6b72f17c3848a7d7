/*
 * Signs in to a manuscript service over HTTP, uploads a text to it as a DOCX, and reads a book's
 * versions back as plain text. `signIn` has to come first: the constructor is private, and the
 * token from the answer goes along with each later request through `ask`. The id that `addBook`
 * returns is what `readVersions` takes.
 */
import { makeDocx } from "../../src/model/read/docxFixture";
import { unzipDocx } from "../../src/model/read/docxPackage";

export const ACCOUNT = { email: "ruth@example.org", password: "a lamp in the tower" };

/** What the manuscript service keeps of the author, asked without the page. */
export class Service {
  private constructor(
    private readonly url: string,
    private readonly token: string,
  ) {}

  /** On a new machine this creates the account. */
  static async signIn(url: string): Promise<Service> {
    const body = JSON.stringify(ACCOUNT);
    const answer = await fetch(`${url}/api/user/login-local`, { method: "POST", body });
    return new Service(url, (await answer.json()).token);
  }

  async addBook(title: string, text: string): Promise<string> {
    const paragraphs = text.split("\n").map((line) => {
      // Without `xml:space`, spaces at either end of a line could be lost when the file is read.
      return `<w:p><w:r><w:t xml:space="preserve">${line}</w:t></w:r></w:p>`;
    });
    const form = new FormData();
    form.set("manuscript", new File([await makeDocx(paragraphs.join(""))], `${title}.docx`));
    form.set("bookData", JSON.stringify({ title }));
    return (await (await this.ask("/api/books", { method: "POST", body: form })).json()).id;
  }

  async readVersions(bookId: string): Promise<{ name: string; text: string }[]> {
    const path = `/api/books/${bookId}/versions`;
    const { versions } = await (await this.ask(path)).json();
    return Promise.all(
      versions.map(async ({ id, label }: { id: string; label: string }) => {
        const docx = await (await this.ask(`${path}/${id}/download`)).arrayBuffer();
        const { documentXml = "" } = await unzipDocx(docx);
        // Paragraph ends become line ends before the tags go, or the paragraphs would run
        // together.
        const lines = documentXml.replaceAll("</w:p>", "\n").replace(/<[^>]+>/g, "");
        // Just one line end is taken off, so "One\n\n" gives "One\n", and an empty last paragraph
        // still counts.
        return { name: label, text: lines.replace(/^\s+|\n$/g, "") };
      }),
    );
  }

  private async ask(path: string, request: RequestInit = {}): Promise<Response> {
    const headers = { Authorization: `Bearer ${this.token}` };
    const answer = await fetch(this.url + path, { ...request, headers });
    if (!answer.ok) throw new Error(`${path}: ${answer.status} ${await answer.text()}`);
    return answer;
  }
}
