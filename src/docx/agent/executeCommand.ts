import type { Document } from "../../model/document";
import type { CommandType, DocumentCommand } from "./documentCommand";
import { executeApplyStyle, executeFormatParagraph, executeFormatText } from "./formattingCommands";
import {
  executeInsertHyperlink,
  executeInsertImage,
  executeInsertTable,
  executeRemoveHyperlink,
} from "./objectCommands";
import { pluginRegistry } from "./PluginRegistry";
import {
  executeDeleteText,
  executeInsertParagraphBreak,
  executeInsertText,
  executeMergeParagraphs,
  executeReplaceText,
  executeSplitParagraph,
} from "./textCommands";
import { executeApplyVariables, executeSetVariable } from "./variableCommands";

/**
 * Applies an edit and returns the new document; the given one stays as it is. Throws when the command
 * names a paragraph that is not there.
 */
export function executeCommand(document: Document, command: DocumentCommand): Document {
  const handler = pluginRegistry.getCommandHandler(command.type);
  return handler ? handler(document, command) : executeBuiltIn(document, command);
}

/** Applies one command after the other. The first that fails ends it all. */
export const executeCommands = (
  document: Document,
  commands: readonly DocumentCommand[],
): Document => commands.reduce(executeCommand, document);

const BUILT_IN: {
  readonly [Type in CommandType]: (document: Document, command: DocumentCommand<Type>) => Document;
} = {
  insertText: executeInsertText,
  replaceText: executeReplaceText,
  deleteText: executeDeleteText,
  formatText: executeFormatText,
  formatParagraph: executeFormatParagraph,
  applyStyle: executeApplyStyle,
  insertTable: executeInsertTable,
  insertImage: executeInsertImage,
  insertHyperlink: executeInsertHyperlink,
  removeHyperlink: executeRemoveHyperlink,
  insertParagraphBreak: executeInsertParagraphBreak,
  mergeParagraphs: executeMergeParagraphs,
  splitParagraph: executeSplitParagraph,
  setVariable: executeSetVariable,
  applyVariables: executeApplyVariables,
};

function executeBuiltIn<Type extends CommandType>(
  document: Document,
  command: DocumentCommand<Type>,
): Document {
  // Commands may come from anywhere, so the type may be any text.
  const type: Type = command.type;
  if (!Object.hasOwn(BUILT_IN, type)) throw new Error(`Unknown command type: ${type}`);
  return BUILT_IN[type](document, command);
}
