import { MalformedXmlError } from "./xml";

/**
 * Calls `read` and gives its result. When it meets a damaged part, the failure tells the author what he
 * can do. `name` is what he calls the part; without one it is the text itself.
 */
export function explainDamage<Result>(name: string | null, read: () => Result): Result {
  try {
    return read();
  } catch (error) {
    if (!(error instanceof MalformedXmlError)) throw error;
    const damage = name
      ? `the ${name} in the file are damaged`
      : `the file is damaged ${nameOfPlace(error.readableShare)}`;
    throw new Error(`${damage}; fetch it once more, or open an older copy`, { cause: error });
  }
}

function nameOfPlace(share: number): string {
  if (share < 1 / 3) return "near its beginning";
  return share < 2 / 3 ? "near its middle" : "near its end";
}
