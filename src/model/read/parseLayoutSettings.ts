import { definedFields } from "../definedFields";
import type { LayoutSettings } from "../document";
import { integerValue } from "./readProperties";
import { findChild, parseXmlDocument } from "./xml";

/** Twips. Closer stops would be one. */
const LEAST_TAB_INTERVAL = 20;

/** From the settings part, which a file need not have. */
export function parseLayoutSettings(settingsXml: string | undefined): LayoutSettings {
  const settings = settingsXml ? parseXmlDocument(settingsXml) : undefined;
  const tabInterval = integerValue(findChild(settings, "defaultTabStop")) ?? 0;
  return definedFields<LayoutSettings>({
    tabInterval: tabInterval >= LEAST_TAB_INTERVAL ? tabInterval : undefined,
  });
}
