/** The first argument that names a DOCX, or null. */
export function getDocxPathFromArgs(args: readonly string[]): string | null {
  return args.find((arg) => /\.docx$/i.test(arg) && !arg.startsWith("--")) ?? null;
}

/** The first argument that is a link to a book, or null. */
export function getQuilldeskUrlFromArgs(args: readonly string[]): string | null {
  return args.find(isQuilldeskUrl) ?? null;
}

export function isQuilldeskUrl(text: string): boolean {
  return /^quilldesk:\/\//i.test(text);
}
