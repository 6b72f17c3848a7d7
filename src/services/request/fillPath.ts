/** Puts `params`, in their order, into the places of a path such as ":bookId". */
export function fillPath(path: string, params: readonly (string | number)[] = []): string {
  const left = [...params];
  return path.replace(/([/=]):\w+/g, (_place, before) => {
    const value = String(left.shift());
    return before + (before === "/" ? pathSegment(value) : encodeURIComponent(value));
  });
}

/**
 * An id as one segment of a service's path. Ids come from links, too, and whatever parses the address
 * folds "." and ".." away even when they are encoded: the request would reach another endpoint.
 */
function pathSegment(id: string): string {
  if (id === "" || id === "." || id === "..") throw new Error(`"${id}" is not a valid id.`);
  return encodeURIComponent(id);
}
