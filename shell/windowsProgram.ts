import { win32 } from "node:path";

/**
 * The full path of a program that comes with Windows. For a bare name it would look in the working directory
 * first, which may be a stranger's.
 */
export const windowsProgram = (...path: string[]): string =>
  win32.join(process.env.SystemRoot ?? "C:\\Windows", ...path);
