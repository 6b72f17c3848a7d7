/*
 * Collects the properties of a content control from its child elements. Each child is turned into
 * a partial record, and these are laid over a start value of rich text in the order of the
 * children, so a control that names no type remains rich text.
 */
import { definedFields } from "../definedFields";
import type { Mutable } from "../formatting";
import type { SdtProperties } from "../paragraph";
import { textAttribute, textValue } from "./readProperties";
import { findChild, findChildren, getAttribute, getChildElements, type XmlElement } from "./xml";

/** What a content control says of itself; of two types the later one holds. */
export function parseSdtProperties(element: XmlElement | undefined): SdtProperties {
  const properties: Mutable<SdtProperties> = { sdtType: "richText" };
  for (const child of getChildElements(element)) {
    // Only fields of the same name are replaced: a `dropDownList` followed by `text` ends as plain
    // text but still has its `listItems`.
    Object.assign(properties, definedFields(parseSdtProperty(child)));
  }
  return properties;
}

function parseSdtProperty(element: XmlElement): Partial<SdtProperties> {
  switch (element.localName) {
    case "alias":
      return { alias: textValue(element) };
    case "tag":
      return { tag: textValue(element) };
    case "lock":
      // A lock element without a value reads as "unlocked", whereas without the element `lock`
      // stays unset.
      return { lock: getAttribute(element, "w", "val") ?? "unlocked" };
    case "placeholder":
      return { placeholder: textValue(findChild(element, "docPart")) };
    case "showingPlcHdr":
      return { showingPlaceholder: true };
    case "text":
      return { sdtType: "plainText" };
    case "date":
      return { sdtType: "date", dateFormat: textAttribute(element, "fullDate") };
    case "dropDownList":
      return { sdtType: "dropdown", listItems: parseListItems(element) };
    case "comboBox":
      return { sdtType: "comboBox", listItems: parseListItems(element) };
    case "checkbox":
      return { sdtType: "checkbox", checked: isChecked(findChild(element, "checked")) };
    case "picture":
      return { sdtType: "picture" };
    case "docPartObj":
      return { sdtType: "buildingBlockGallery" };
    case "group":
      return { sdtType: "group" };
    // Unknown children add nothing and do not disturb what was read before.
    default:
      return {};
  }
}

/**
 * The value may stand under either prefix; one that is "1" is enough.
 */
const isChecked = (checked: XmlElement | undefined) =>
  ["w14", "w"].some((prefix) => getAttribute(checked, prefix, "val") === "1");

/**
 * An entry that lacks an attribute is kept, with an empty string in its place.
 */
const parseListItems = (element: XmlElement) =>
  findChildren(element, "listItem").map((item) => ({
    displayText: textAttribute(item, "displayText") ?? "",
    value: textAttribute(item, "value") ?? "",
  }));
