import { definedFields } from "../definedFields";
import type { LayoutSettings } from "../document";
import { integerValue, onValue } from "./readProperties";
import { findChild, parseXmlDocument } from "./xml";

/** Twips. Closer stops would be one. */
const LEAST_TAB_INTERVAL = 20;
/** Twips, where the spaces are not those of web pages. */
const PLAIN_AUTOMATIC_SPACE = 100;

/** From the settings part. A file without one is set as early programs did it. */
export function parseLayoutSettings(settingsXml: string | undefined): LayoutSettings {
  if (settingsXml === undefined) return { addsSpaces: true };
  const settings = parseXmlDocument(settingsXml);
  const tabInterval = integerValue(findChild(settings, "defaultTabStop")) ?? 0;
  const plainSpaces = findChild(findChild(settings, "compat"), "doNotUseHTMLParagraphAutoSpacing");
  const addsSpaces = plainSpaces && onValue(plainSpaces);
  return definedFields<LayoutSettings>({
    addsSpaces,
    automaticSpace: addsSpaces && PLAIN_AUTOMATIC_SPACE,
    tabInterval: tabInterval >= LEAST_TAB_INTERVAL ? tabInterval : undefined,
  });
}
