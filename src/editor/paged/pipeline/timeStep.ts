/** Runs one step of the layout and warns on the console when it took longer than `limitMs`. */
export function timeStep<Result>(
  name: string,
  limitMs: number,
  run: () => Result,
  describe: (result: Result) => string = () => "",
): Result {
  const start = performance.now();
  const result = run();
  const ms = Math.round(performance.now() - start);
  if (ms > limitMs) console.warn(`[PagedEditor] ${name} took ${ms}ms${describe(result)}`);
  return result;
}
