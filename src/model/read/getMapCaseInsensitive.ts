/** Archives and relationships do not always agree on the case of a path. */
export function getMapCaseInsensitive<Value>(
  map: ReadonlyMap<string, Value>,
  targetKey: string,
): Value | undefined {
  const wanted = targetKey.toLowerCase();
  for (const [key, value] of map) if (key.toLowerCase() === wanted) return value;
  return undefined;
}
