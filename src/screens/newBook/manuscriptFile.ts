import { DOCX_MIME } from "../../services/docxFile";

export const MAX_FILE_SIZE = 50 * 2 ** 20;
export const ALLOWED_EXTENSIONS: readonly string[] = [".docx", ".txt"];
export const TXT_MIME = "text/plain";

const KB = 2 ** 10;
const MB = 2 ** 20;
const LONGEST_STEM = 80;

/** Why a file can't become a book, or null. */
export function getFileError({ name, size }: Pick<File, "name" | "size">): string | null {
  if (!ALLOWED_EXTENSIONS.some((extension) => name.toLowerCase().endsWith(extension))) {
    return "Unsupported file type. Choose a .docx or .txt file.";
  }
  if (size > MAX_FILE_SIZE) {
    return `File is too large (${formatFileSize(size)}). Max upload size is ${formatFileSize(MAX_FILE_SIZE)}.`;
  }
  return size === 0 ? "File is empty." : null;
}

/** A file that the shell has read. Fails with what is wrong with it. */
export function makePickedFile(bytes: BlobPart, name: string): File {
  const extension = (extensionOf(name) || ".docx").toLowerCase();
  if (!ALLOWED_EXTENSIONS.includes(extension)) {
    throw new Error(`Unsupported file type "${extension}". Please pick a .docx or .txt file.`);
  }
  const file = new File([bytes], name, { type: extension === ".txt" ? TXT_MIME : DOCX_MIME });
  if (file.size > MAX_FILE_SIZE) {
    const size = (file.size / MB).toFixed(1);
    throw new Error(`File is too large (${size} MB). Max upload size is 50 MB.`);
  }
  if (file.size === 0) throw new Error("File is empty.");
  return file;
}

export function formatFileSize(bytes: number): string {
  if (bytes < KB) return `${bytes} B`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}

export const stripExtension = (name: string) =>
  name.slice(0, name.length - extensionOf(name).length);

/** The name under which the service stores an uploaded file. */
export function storedFileName(name: string): string {
  const stem = stripExtension(name)
    .replace(/[^\w-]/g, "_")
    .slice(0, LONGEST_STEM);
  return (stem || "untitled") + (extensionOf(name) || ".docx");
}

export const blankFileName = (title: string) => `${title.replace(/[^A-Za-z0-9]/g, "_")}.docx`;

/** From the last dot on, as it is written; empty without a dot. */
const extensionOf = (name: string) => /\.[^.]*$/.exec(name)?.[0] ?? "";
