import { DEFAULT_AI_HELPER_PREFS } from "../../services/records/aiHelperPrefs";
import {
  aiHelperRuntime,
  getAiHelperPrefs,
  getAiHelperPrefsVersion,
  loadAiHelperPrefs,
  saveAiHelperPrefs,
  subscribeAiHelperPrefs,
  syncAiHelperPrefsFromUser,
} from "./assist/aiHelperPrefs";
import {
  cancelAllAssists,
  isStale,
  latestRequestId,
  requestAiAssist,
} from "./assist/requestAiAssist";
import { isRangeSuppressed, suppressRange } from "./assist/suppressedRanges";
import { validateAiAssistResult } from "./assist/validateAiAssistResult";
import { applyReplacement, insertTextAt, splitSuggestionParagraphs } from "./text/applyReplacement";
import { captureTarget, caretParagraphRange, isTargetIntact } from "./text/assistTarget";

/** The writing helper without its buttons and its panel, for whoever loads it on demand. */
export const aiHelperService = {
  DEFAULT_AI_HELPER_PREFS,
  aiHelperRuntime,
  getAiHelperPrefs,
  subscribeAiHelperPrefs,
  getAiHelperPrefsVersion,
  loadAiHelperPrefs,
  saveAiHelperPrefs,
  setAiHelperRuntimePrefs: saveAiHelperPrefs,
  syncAiHelperPrefsFromUser,
  captureTarget,
  caretParagraphRange,
  isTargetIntact,
  splitSuggestionParagraphs,
  applyReplacement,
  insertTextAt,
  requestAiAssist,
  isStale,
  latestRequestId,
  cancelAllAssists,
  validateAiAssistResult,
  suppressRange,
  isRangeSuppressed,
};
