/** A tab to a place of the column itself, whatever tab stops the paragraph has. */
export type PositionTab = Readonly<{
  alignment: "left" | "center" | "right";
  leader?: string;
  /** The element as it stands in the file. */
  xml: string;
}>;

/** Null for any other element. */
export function readPositionTab(xml: string): PositionTab | null {
  if (!/^<(\w+:)?ptab\s/.test(xml)) return null;
  const [, alignment] = /\balignment="(center|right)"/.exec(xml) ?? [];
  const [, leader] = /\bleader="(\w+)"/.exec(xml) ?? [];
  return {
    alignment: alignment === "center" || alignment === "right" ? alignment : "left",
    ...(leader && { leader }),
    xml,
  };
}
