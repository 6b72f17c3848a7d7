import { hasScheme } from "../../scripts/hasScheme.mjs";

/** The first argument that names a DOCX, or null. */
export function getDocxPathFromArgs(args: readonly string[]): string | null {
  const isPath = (arg: string) => !arg.startsWith("--") && !hasScheme(arg);
  return args.find((arg) => /\.docx$/i.test(arg) && isPath(arg)) ?? null;
}

/** The first argument that is a link to a book, or null. */
export function getQuilldeskUrlFromArgs(args: readonly string[]): string | null {
  return args.find(isQuilldeskUrl) ?? null;
}

export function isQuilldeskUrl(text: string): boolean {
  return /^quilldesk:\/\//i.test(text);
}
