import { definedFields } from "../definedFields";
import type { LayoutSettings } from "../document";
import { integerValue, onValue, textAttribute } from "./readProperties";
import { findChild, findChildren, parseXmlDocument } from "./xml";

/** Twips. Closer stops would be one. */
const LEAST_TAB_INTERVAL = 20;
/** Twips, where the spaces are not those of web pages. */
const PLAIN_AUTOMATIC_SPACE = 100;
/** From this version of the layout on, a table's edge stands at the margin. */
const EDGES_AT_MARGIN = 15;

/** From the settings part. A file without one is set as early programs did it. */
export function parseLayoutSettings(settingsXml: string | undefined): LayoutSettings {
  if (settingsXml === undefined) return { addsSpaces: true, alignsTableText: true };
  const settings = parseXmlDocument(settingsXml);
  const tabInterval = integerValue(findChild(settings, "defaultTabStop")) ?? 0;
  const compat = findChild(settings, "compat");
  const plainSpaces = findChild(compat, "doNotUseHTMLParagraphAutoSpacing");
  const addsSpaces = plainSpaces && onValue(plainSpaces);
  const version = findChildren(compat, "compatSetting").find(
    (setting) => textAttribute(setting, "name") === "compatibilityMode",
  );
  return definedFields<LayoutSettings>({
    addsSpaces,
    automaticSpace: addsSpaces && PLAIN_AUTOMATIC_SPACE,
    alignsTableText: (integerValue(version) ?? 0) < EDGES_AT_MARGIN || undefined,
    tabInterval: tabInterval >= LEAST_TAB_INTERVAL ? tabInterval : undefined,
  });
}
