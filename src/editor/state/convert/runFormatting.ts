import type { Mark } from "prosemirror-model";
import { anyFields, definedFields } from "../../../model/definedFields";
import type { TextFormatting } from "../../../model/formatting";
import { remember } from "../../../model/remember";
import { followChanges, leaveGiven } from "./followChanges";
import { LOOK_OFF } from "./lookOff";
import { marksToTextFormatting, textFormattingToMarks } from "./textMarks";

/** What a run says itself so that it looks as its marks say; undefined when it need say nothing. */
export function formattingOfMarks(
  marks: readonly Mark[],
  inherited: TextFormatting | undefined,
): TextFormatting | undefined {
  const known = formattings.get(marks);
  if (known && known.inherited === inherited) return known.formatting;
  const formatting = followChanges(
    keepShown(undefined, inherited),
    lookWithout(marks, textFormattingToMarks(inherited)),
    marksToTextFormatting(marks),
    switchedOff(inherited),
  );
  formattings.set(marks, { inherited, formatting });
  return formatting;
}

/** Of the many pieces of a text that was changed in many places. */
const formattings = new WeakMap<
  readonly Mark[],
  Readonly<Record<"inherited" | "formatting", TextFormatting | undefined>>
>();

/** Text that is on the page says so where its style hides it: else it would be gone when the book is opened again. */
const keepShown = (
  formatting: TextFormatting | undefined,
  inherited: TextFormatting | undefined,
): TextFormatting | undefined =>
  inherited?.hidden && formatting?.hidden !== false ? { ...formatting, hidden: false } : formatting;

/** What marks say, but for what the text says itself although they say it too. */
const lookWithout = (text: readonly Mark[], marks: readonly Mark[]): TextFormatting =>
  marksToTextFormatting(
    marks.filter((mark) => {
      const present = mark.type.isInSet(text);
      return !present?.attrs.isOwn || present.eq(mark);
    }),
  );

/** Switches off whatever the inherited formatting shows. */
const switchedOff = (inherited: TextFormatting = NOTHING) => findSwitchedOff(inherited);

const NOTHING: TextFormatting = {};

const findSwitchedOff = remember((inherited: TextFormatting): TextFormatting => {
  const shown = lookOf(inherited);
  return Object.fromEntries(Object.entries(LOOK_OFF).filter(([field]) => field in shown));
});

/** What the marks that a formatting gives say of it. */
const lookOf = (formatting: TextFormatting | undefined) =>
  marksToTextFormatting(textFormattingToMarks(formatting));

type RunLook = Readonly<{
  /** The marks with which the run was shown, and those that it has now. */
  before: readonly Mark[];
  after: readonly Mark[];
  /** What the run now takes over from its paragraph and character style. */
  inherited: TextFormatting | undefined;
  /** Whether the paragraph has got another style since. */
  isRestyled: boolean;
}>;

/** The formatting of a run whose marks the author changed; what no mark shows stays as it is. */
export function updateRunFormatting(
  old: TextFormatting | undefined,
  { before, after, inherited, isRestyled }: RunLook,
): TextFormatting | undefined {
  const formatting = keepShown(old, inherited);
  const look = marksToTextFormatting(after);
  const off = switchedOff(inherited);
  const ofStyle = textFormattingToMarks(inherited);
  const given = lookWithout(after, ofStyle);
  const updated = isRestyled
    ? followChanges(withoutLook(formatting), given, look, off)
    : leaveGiven(
        formatting,
        followChanges(formatting, lookWithout(after, before), look, off),
        given,
      );
  const { eastAsia, eastAsiaTheme } = formatting?.fontFamily ?? {};
  if (updated === formatting || (!eastAsia && !eastAsiaTheme)) return updated;
  // The mark knows nothing of the font for East Asian text.
  return {
    ...updated,
    fontFamily: definedFields({ ...updated?.fontFamily, eastAsia, eastAsiaTheme }),
  };
}

function withoutLook(formatting: TextFormatting | undefined): TextFormatting | undefined {
  const kept = Object.entries(formatting ?? {}).filter(([field]) => !(field in LOOK_OFF));
  return anyFields(Object.fromEntries(kept));
}
