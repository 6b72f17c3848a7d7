import { execFile } from "node:child_process";
import { join } from "node:path";
import type { FileQuestion } from "./windowMessages";

/**
 * Asks with the desktop's own dialog: the chosen path, or "" when the author chose none. Null when
 * this desktop offers no dialog to other programs.
 */
export async function askWithSystemDialog(question: FileQuestion): Promise<string | null> {
  // A test presses buttons in the window only.
  const isDriven = process.argv.some((argument) => argument.startsWith("--remote-debugging-port="));
  if (process.platform !== "linux" || isDriven) return null;
  return new Promise((resolve) => {
    execFile("zenity", describe(question), (error, output) => {
      if (!error) resolve(output.replace(/\n$/, ""));
      else resolve(error.code === 1 ? "" : null);
    });
  });
}

function describe({ kind, title, folder, name, extensions }: FileQuestion): string[] {
  const patterns = extensions.map((extension) => (extension === "*" ? "*" : `*.${extension}`));
  return [
    "--file-selection",
    `--title=${title}`,
    `--filename=${join(folder, name || "/")}`,
    ...(kind === "folder" ? ["--directory"] : [`--file-filter=${patterns.join(" ")}`]),
    // Newer ones always ask before they replace a file, and know the option still.
    ...(kind === "save" ? ["--save", "--confirm-overwrite"] : []),
  ];
}
