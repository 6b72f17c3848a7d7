/** A number from 0 to 2^32 that is the same for the same text on every machine. */
export function getStableNodeSeed(text: string): number {
  let seed = 0;
  for (let at = 0; at < text.length; at++) seed = (Math.imul(seed, 31) + text.charCodeAt(at)) >>> 0;
  return seed;
}

/** The same, for where notes begin before the layout. */
export const getStableTimelineNodeSeed = getStableNodeSeed;
