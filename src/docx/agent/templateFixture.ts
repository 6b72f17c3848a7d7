import { makeDocx } from "../../model/read/docxFixture";

const CONTENT_TYPES = [
  '<Types xmlns="http://schemas.openxmlformats.org/package/2006/content-types">',
  '<Default Extension="xml" ContentType="application/xml"/>',
  '<Override PartName="/word/document.xml" ContentType="application/vnd.openxmlformats-officedocument.wordprocessingml.document.main+xml"/>',
  "</Types>",
].join("");

/** For tests: a package that says what its main part is, without which no template is filled. */
export const makeTemplate = async (body: string): Promise<ArrayBuffer> =>
  (await makeDocx(body, { "[Content_Types].xml": CONTENT_TYPES })).buffer;
