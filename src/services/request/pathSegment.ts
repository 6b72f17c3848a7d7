/**
 * An id as one segment of a service's path. Ids come from links, too, and whatever parses the address
 * folds "." and ".." away even when they are encoded: the request would reach another endpoint.
 */
export function pathSegment(id: string): string {
  if (id === "" || id === "." || id === "..") throw new Error(`"${id}" is not a valid id.`);
  return encodeURIComponent(id);
}
