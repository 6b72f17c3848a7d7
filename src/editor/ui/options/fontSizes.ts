// All in points.

/** They rise, which the steps rely on. */
export const DEFAULT_SIZES: readonly number[] = [
  8, 9, 10, 11, 12, 14, 16, 18, 20, 24, 28, 36, 48, 72,
];
/**
 * Lower bound for `getPrevSize`, which takes it as an argument.
 */
export const DEFAULT_MIN_SIZE = 1;
export const DEFAULT_MAX_SIZE = 400;

/**
 * 72 has no larger entry, so it becomes 73; `maximum` limits such single steps, not a size found
 * in the list.
 */
export const getNextSize = (size: number, sizes: readonly number[], maximum: number) =>
  sizes.find((each) => each > size) ?? Math.min(size + 1, maximum);

/**
 * 8 has no smaller entry, so it becomes 7, and 1 stays 1 with a `minimum` of 1.
 */
export const getPrevSize = (size: number, sizes: readonly number[], minimum: number) =>
  sizes.findLast((each) => each < size) ?? Math.max(size - 1, minimum);
