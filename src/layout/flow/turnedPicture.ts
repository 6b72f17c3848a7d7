/** Whether a picture with that CSS transform lies on its side, and is as wide as it was high. */
export const isOnItsSide = (transform: string | null | undefined) =>
  Math.abs(Number(/rotate\((-?[\d.]+)deg\)/.exec(transform ?? "")?.[1] ?? 0)) % 180 === 90;
