/*
 * Fills an empty archive from a table of paths and texts and returns it zipped. The table holds
 * the parts that the content types and relationships name, so a part added to one place needs its
 * entry in the others. createDocx builds on this package, which makes its styles and settings the
 * starting point there too.
 */
import { NAMESPACES } from "../write/namespaces";
import { DocxArchive } from "./DocxArchive";

/** A new package: one empty paragraph on a letter page. The application is named as its author. */
export async function createEmptyDocx(application = "Halvorne DOCX Editor"): Promise<ArrayBuffer> {
  const archive = DocxArchive.empty();
  // One moment serves for both dates, so a new package counts as created and modified at the same
  // time.
  const parts = emptyParts(new Date().toISOString(), application);
  // String keys come in the order they are written in, so the table also sets the order of the
  // parts in the archive, which a test compares.
  for (const [path, text] of Object.entries(parts)) {
    // The declaration must be the very first thing in a part, so the texts in the table begin
    // directly with their root element.
    archive.write(path, `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n${text}`);
  }
  return archive.toBuffer(6);
}

const PACKAGE = "http://schemas.openxmlformats.org/package/2006";
const OFFICE = "http://schemas.openxmlformats.org/officeDocument/2006";
/**
 * Only a beginning: the entries go on with "-package" or "-officedocument".
 */
const TYPE = "application/vnd.openxmlformats";

/**
 * Page measures are twentieths of a point, 1440 to the inch: 12240 by 15840 is 8.5 by 11 inches,
 * with margins of one inch. The font size counts half points, so 22 is 11 points. Automatic line
 * spacing counts 240ths of a line, so 276 is 1.15 lines, and 200 after a paragraph is 10 points.
 * Targets in the document's relationships are relative to the word folder, those in the package's
 * to its root.
 */
const emptyParts = (now: string, application: string) => ({
  "[Content_Types].xml": `<Types xmlns="${PACKAGE}/content-types">
  <Default Extension="rels" ContentType="${TYPE}-package.relationships+xml"/>
  <Default Extension="xml" ContentType="application/xml"/>
  <Override PartName="/word/document.xml" ContentType="${TYPE}-officedocument.wordprocessingml.document.main+xml"/>
  <Override PartName="/word/styles.xml" ContentType="${TYPE}-officedocument.wordprocessingml.styles+xml"/>
  <Override PartName="/word/settings.xml" ContentType="${TYPE}-officedocument.wordprocessingml.settings+xml"/>
  <Override PartName="/docProps/core.xml" ContentType="${TYPE}-package.core-properties+xml"/>
  <Override PartName="/docProps/app.xml" ContentType="${TYPE}-officedocument.extended-properties+xml"/>
</Types>`,
  "_rels/.rels": `<Relationships xmlns="${PACKAGE}/relationships">
  <Relationship Id="rId1" Type="${OFFICE}/relationships/officeDocument" Target="word/document.xml"/>
  <Relationship Id="rId2" Type="${PACKAGE}/relationships/metadata/core-properties" Target="docProps/core.xml"/>
  <Relationship Id="rId3" Type="${OFFICE}/relationships/extended-properties" Target="docProps/app.xml"/>
</Relationships>`,
  "word/_rels/document.xml.rels": `<Relationships xmlns="${PACKAGE}/relationships">
  <Relationship Id="rId1" Type="${OFFICE}/relationships/styles" Target="styles.xml"/>
  <Relationship Id="rId2" Type="${OFFICE}/relationships/settings" Target="settings.xml"/>
</Relationships>`,
  // Without it, other programs add up the spaces before and after paragraphs, as those of long ago did.
  "word/settings.xml": `<w:settings xmlns:w="${NAMESPACES.w}">
  <w:defaultTabStop w:val="720"/>
  <w:compat>
    <w:compatSetting w:name="compatibilityMode" w:uri="http://schemas.microsoft.com/office/word" w:val="15"/>
  </w:compat>
</w:settings>`,
  "word/document.xml": `<w:document xmlns:w="${NAMESPACES.w}" xmlns:r="${NAMESPACES.r}">
  <w:body>
    <w:p>
      <w:r>
        <w:t></w:t>
      </w:r>
    </w:p>
    <w:sectPr>
      <w:pgSz w:w="12240" w:h="15840"/>
      <w:pgMar w:top="1440" w:right="1440" w:bottom="1440" w:left="1440" w:header="720" w:footer="720" w:gutter="0"/>
    </w:sectPr>
  </w:body>
</w:document>`,
  "word/styles.xml": `<w:styles xmlns:w="${NAMESPACES.w}">
  <w:docDefaults>
    <w:rPrDefault>
      <w:rPr>
        <w:rFonts w:ascii="Calibri" w:hAnsi="Calibri"/>
        <w:sz w:val="22"/>
      </w:rPr>
    </w:rPrDefault>
    <w:pPrDefault>
      <w:pPr>
        <w:spacing w:after="200" w:line="276" w:lineRule="auto"/>
      </w:pPr>
    </w:pPrDefault>
  </w:docDefaults>
  <w:style w:type="paragraph" w:default="1" w:styleId="Normal">
    <w:name w:val="Normal"/>
  </w:style>
</w:styles>`,
  "docProps/core.xml": `<cp:coreProperties xmlns:cp="${PACKAGE}/metadata/core-properties" xmlns:dc="http://purl.org/dc/elements/1.1/" xmlns:dcterms="http://purl.org/dc/terms/" xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
  <dc:creator>${application}</dc:creator>
  <dcterms:created xsi:type="dcterms:W3CDTF">${now}</dcterms:created>
  <dcterms:modified xsi:type="dcterms:W3CDTF">${now}</dcterms:modified>
</cp:coreProperties>`,
  "docProps/app.xml": `<Properties xmlns="${OFFICE}/extended-properties">
  <Application>${application}</Application>
  <AppVersion>1.0.0</AppVersion>
</Properties>`,
});
