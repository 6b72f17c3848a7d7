/** A plug-in that fails must not take the editor with it. Gives back undefined then. */
export function callPlugin<Result>({ id }: { id: string }, call: () => Result): Result | undefined {
  try {
    return call();
  } catch (error) {
    console.error(`[PluginHost] plugin "${id}" failed:`, error);
    return undefined;
  }
}
