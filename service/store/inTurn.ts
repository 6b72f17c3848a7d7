const lastInLine = new Map<string, Promise<unknown>>();

/** Does the work when all earlier work under the same name is done, whether it went well or not. */
export async function inTurn<T>(name: string, work: () => Promise<T>): Promise<T> {
  const before = lastInLine.get(name);
  const mine = before ? before.then(work, work) : work();
  lastInLine.set(name, mine);
  try {
    return await mine;
  } finally {
    if (lastInLine.get(name) === mine) lastInLine.delete(name);
  }
}
