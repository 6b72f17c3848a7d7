import type { PathParams } from "../serviceRequests";

/** Puts what `params` holds into the places of a path that bear its names, such as ":bookId". */
export function fillPath<Path extends string>(path: Path, params?: PathParams<Path>): string {
  return path.replace(/([/=]):(\w+)/g, (place, before, name: keyof PathParams<Path>) => {
    const value = params?.[name];
    if (value === undefined) return place;
    return before + (before === "/" ? pathSegment(String(value)) : encodeURIComponent(value));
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
