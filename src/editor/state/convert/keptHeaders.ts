import type { HeaderFooterReference, SectionProperties } from "../../../model/section";

// A section that names no header or footer has that of the one before it, and would lose it with that one.

/** By a section that was changed on its way to the document, the one that the text knows. */
const originals = new WeakMap<SectionProperties, SectionProperties>();
const originalOf = (section: SectionProperties) => originals.get(section) ?? section;

/** For whatever is changed in a section while the text keeps its own. */
export function deriveSection(
  section: SectionProperties,
  changes: SectionProperties,
): SectionProperties {
  const derived = { ...section, ...changes };
  originals.set(derived, originalOf(section));
  return derived;
}

/** Lets the sections name the headers and footers that they had from those that are gone. */
export const keepHeaders = (
  sections: readonly SectionProperties[],
  before: readonly SectionProperties[],
): readonly SectionProperties[] =>
  keepReferences("footerReferences", keepReferences("headerReferences", sections, before), before);

type References = readonly HeaderFooterReference[];

function keepReferences(
  field: "headerReferences" | "footerReferences",
  sections: readonly SectionProperties[],
  before: readonly SectionProperties[],
): readonly SectionProperties[] {
  const known = new Map<SectionProperties, References>();
  let inForce: References = [];
  for (const section of before) {
    inForce = complete(section[field], inForce);
    known.set(originalOf(section), inForce);
  }
  inForce = [];
  return sections.map((section) => {
    const named = section[field] ?? [];
    const lost = (known.get(originalOf(section)) ?? []).filter(
      ({ type, rId }) =>
        !complete(named, inForce).some((one) => one.type === type && one.rId === rId),
    );
    inForce = complete([...named, ...lost], inForce);
    return lost.length > 0 ? deriveSection(section, { [field]: [...named, ...lost] }) : section;
  });
}

/** With those of the older ones whose kind is not named. */
const complete = (named: References = [], older: References = []): References => [
  ...named,
  ...older.filter(({ type }) => !named.some((one) => one.type === type)),
];
