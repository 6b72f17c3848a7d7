import { execFile } from "node:child_process";
import { mkdirSync, writeFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { windowsProgram } from "../windowsProgram";

/**
 * Has the system open the links of a scheme with `command`. Electron itself can do so on Linux for an
 * installed application only.
 */
export function registerLinks(scheme: string, command: readonly string[]): void {
  if (process.platform === "linux") {
    const file = `quillet-${scheme}.desktop`;
    const folder = join(
      process.env.XDG_DATA_HOME || join(homedir(), ".local", "share"),
      "applications",
    );
    try {
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, file), desktopEntry(scheme, command));
      run("xdg-mime", ["default", file, `x-scheme-handler/${scheme}`]);
    } catch (error) {
      // The author can write all the same.
      console.error("Links to books will not open here:", error);
    }
  } else if (process.platform === "win32") {
    const key = `HKCU\\Software\\Classes\\${scheme}`;
    const quoted = [...command, "%1"].map((part) => `"${part}"`).join(" ");
    const reg = windowsProgram("System32", "reg.exe");
    run(reg, ["add", key, "/v", "URL Protocol", "/d", "", "/f"]);
    run(reg, ["add", `${key}\\shell\\open\\command`, "/ve", "/d", quoted, "/f"]);
  }
  // macOS gives links to application bundles only.
}

function desktopEntry(scheme: string, command: readonly string[]): string {
  // Plain desktops know no quotes, so only a part that needs them has them.
  const quoted = command.map((part) =>
    /^[\w./-]+$/.test(part) ? part : `"${part.replace(/["`$\\]/g, "\\$&").replace(/%/g, "%%")}"`,
  );
  return [
    "[Desktop Entry]",
    "Type=Application",
    "Name=Quillet",
    `Exec=${quoted.join(" ")} %u`,
    "NoDisplay=true",
    `MimeType=x-scheme-handler/${scheme};`,
    "",
  ].join("\n");
}

/** Where the system has no such program, its links just don't open here. */
function run(program: string, args: string[]): void {
  execFile(program, args, () => {});
}
