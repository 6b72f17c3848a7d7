/**
 * Whether a model speaks for itself, in place of an answer. A character who says the same stands in quotation
 * marks, or has somebody who tells it.
 */
export const isRefusal = (text: string, passage: string): boolean =>
  BEGINS_WITH_REFUSAL.test(text) && !REFUSAL.test(passage);

const SORRY =
  "((i['’]?m|i am)( \\w+)? sorry|sorry|(my )?apologies|i apologi[sz]e|unfortunately)\\W+(but )?";
const CANNOT = "i( can['’]?t| cannot| won['’]?t|( am|['’]m) (unable|not able) to)";
const HELP = "(help|assist)( you)? with (that|this|your|writing|creating)|comply with";
/** Not any number of them, or each would be the start of a search through all the others. */
const WORDS = "[\\w ]{0,80}";
const WRITE = `(write|rewrite|continue|create|generate|produce|provide|fulfil+) ${WORDS}(request|content|text|passage|scene|story)`;
/** Such as ", I told him". */
const TOLD = " ?\\w*, (?!as|because|since|but)";

const REFUSAL = new RegExp(
  `(${SORRY})?(as an? ${WORDS}language model\\b|(as an ai${WORDS},? )?${CANNOT} (${HELP}|${WRITE})\\b(?!${TOLD}))`,
  "i",
);
const BEGINS_WITH_REFUSAL = new RegExp(`^(?:${REFUSAL.source})`, "i");
