/*
 * Writes the `w:sdtPr` of a content control: its names, its lock, the placeholder mark and last
 * the element that tells its kind. The wrapper is written even when no child is, unlike other
 * property elements that vanish when empty.
 */
import type { SdtProperties } from "../../model/paragraph";
import { element, elementOfValue, escapeXml } from "./xmlText";

/** What a content control says of itself. */
export function serializeSdtProperties(properties: SdtProperties): string {
  const { alias, tag, lock, showingPlaceholder } = properties;
  // "unlocked" is left out, since a control without `w:lock` is not locked anyway.
  const children = [
    elementOfValue("w:alias", alias),
    elementOfValue("w:tag", tag),
    elementOfValue("w:lock", lock === "unlocked" ? undefined : lock),
    showingPlaceholder ? "<w:showingPlcHdr/>" : "",
    serializeSdtType(properties),
  ];
  return `<w:sdtPr>${children.join("")}</w:sdtPr>`;
}

/**
 * Only the fields that suit the kind are used: list items given for a date control, say, are not
 * written. A list without items still gets its element, because that element is what makes it a
 * list. A checkbox with `checked` undefined is written as 0, and an unknown kind writes nothing.
 */
function serializeSdtType({ sdtType, dateFormat, listItems = [], checked }: SdtProperties): string {
  const items = listItems.map(
    ({ displayText, value }) =>
      `<w:listItem w:displayText="${escapeXml(displayText)}" w:value="${escapeXml(value)}"/>`,
  );
  switch (sdtType) {
    case "plainText":
      return "<w:text/>";
    case "date":
      return element("w:date", { "w:fullDate": dateFormat });
    case "dropdown":
      return `<w:dropDownList>${items.join("")}</w:dropDownList>`;
    case "comboBox":
      return `<w:comboBox>${items.join("")}</w:comboBox>`;
    case "checkbox":
      return `<w14:checkbox><w14:checked w14:val="${checked ? 1 : 0}"/></w14:checkbox>`;
    case "picture":
      return "<w:picture/>";
    default:
      return "";
  }
}
