/*
 * Edits the numbering and position of footnotes and endnotes in one dialog. Each kind has a
 * constant with its title, defaults and choices, and its own set of fields, which starts from the
 * current properties and takes defaults where these are missing. Both sets go through the same
 * section component. Applying turns the fields back into complete properties and hands over both
 * kinds together, changed or not.
 */
import { SelectField } from "../../../ui/select/SelectField";
import { NumberField } from "../../../ui/TextField";
import {
  PropertiesDialog,
  type PropertiesDialogProps,
  PropertiesSection,
} from "./PropertiesDialog";
import { useDialogFields } from "./useDialogFields";

/** The footnotes or endnotes of a section, in the words of the file format. */
export interface NoteProperties {
  position: string;
  numFmt: string;
  numStart: number;
  numRestart: string;
}

/**
 * `onApply` is replaced because this dialog gives two records, footnotes first, instead of one.
 */
interface FootnotePropertiesDialogProps
  extends Omit<PropertiesDialogProps<NoteProperties>, "onApply"> {
  onApply: (footnotes: NoteProperties, endnotes: NoteProperties) => void;
  /**
   * Partial, since a section may state only some of the properties; the defaults of its kind fill
   * the rest.
   */
  footnotePr?: Partial<NoteProperties>;
  endnotePr?: Partial<NoteProperties>;
}

/**
 * Both sections offer this list. `value` is what ends up in `numFmt`; `label` only shows how the
 * numbers look.
 */
export const numberFormatOptions = [
  { value: "decimal", label: "1, 2, 3, ..." },
  { value: "lowerRoman", label: "i, ii, iii, ..." },
  { value: "upperRoman", label: "I, II, III, ..." },
  { value: "lowerLetter", label: "a, b, c, ..." },
  { value: "upperLetter", label: "A, B, C, ..." },
  { value: "chicago", label: "*, †, ‡, ..." },
];

/**
 * `NoteSection` takes its type from this object, so `ENDNOTES` must keep the same shape.
 */
const FOOTNOTES = {
  title: "Footnotes",
  defaults: { position: "pageBottom", numFmt: "decimal", numStart: 1, numRestart: "continuous" },
  positions: [
    { value: "pageBottom", label: "Bottom of page" },
    { value: "beneathText", label: "Below text" },
  ],
  restarts: [
    { value: "continuous", label: "Continuous" },
    { value: "eachSect", label: "Restart each section" },
    { value: "eachPage", label: "Restart each page" },
  ],
};

/**
 * The first two ways to restart are shared, which leaves out "eachPage". This depends on the order
 * of the list above: an entry put before the third changes what endnotes offer.
 */
const ENDNOTES = {
  title: "Endnotes",
  defaults: { position: "docEnd", numFmt: "lowerRoman", numStart: 1, numRestart: "continuous" },
  positions: [
    { value: "docEnd", label: "End of document" },
    { value: "sectEnd", label: "End of section" },
  ],
  restarts: FOOTNOTES.restarts.slice(0, 2),
};

/**
 * The inner component is mounted only while the dialog is open, so its hooks start afresh at every
 * opening.
 */
export const FootnotePropertiesDialog = ({ isOpen, ...props }: FootnotePropertiesDialogProps) =>
  isOpen && <OpenDialog {...props} />;

function OpenDialog(props: Omit<FootnotePropertiesDialogProps, "isOpen">) {
  const { onClose, onApply, footnotePr, endnotePr } = props;
  const [footnotes, changeFootnotes] = useNoteFields(FOOTNOTES.defaults, footnotePr);
  const [endnotes, changeEndnotes] = useNoteFields(ENDNOTES.defaults, endnotePr);
  return (
    <PropertiesDialog
      title="Footnote & Endnote Properties"
      label="Footnote & Endnote Properties"
      onClose={onClose}
      onApply={() => onApply(toNoteProperties(footnotes), toNoteProperties(endnotes))}
    >
      <NoteSection kind={FOOTNOTES} fields={footnotes} onChange={changeFootnotes} />
      <NoteSection kind={ENDNOTES} fields={endnotes} onChange={changeEndnotes} />
    </PropertiesDialog>
  );
}

/** `numStart` is undefined while its field is empty. */
type NoteFields = Omit<NoteProperties, "numStart"> & { numStart: number | undefined };

/**
 * Passes the four values one by one and not the object that holds them, so a new object with equal
 * values still gives an equal list. The default `{}` serves a section that states nothing about
 * its notes.
 */
function useNoteFields(defaults: NoteProperties, current: Partial<NoteProperties> = {}) {
  const { position, numFmt, numStart, numRestart } = current;
  return useDialogFields<NoteFields>([position, numFmt, numStart, numRestart], () => ({
    position: position ?? defaults.position,
    numFmt: numFmt ?? defaults.numFmt,
    numStart: numStart ?? defaults.numStart,
    numRestart: numRestart ?? defaults.numRestart,
  }));
}

/**
 * Makes the start a whole number and never 0 or undefined: 2.9 gives 2, while an empty field and
 * 0.4 both give 1.
 */
const toNoteProperties = ({ numStart, ...others }: NoteFields): NoteProperties => ({
  ...others,
  numStart: Math.trunc(numStart ?? 1) || 1,
});

interface NoteSectionProps {
  kind: typeof FOOTNOTES;
  fields: NoteFields;
  /**
   * Gets only the field that changed, and may set `numStart` to undefined when its input is
   * emptied.
   */
  onChange: (changes: Partial<NoteFields>) => void;
}

const NoteSection = ({ kind, fields, onChange }: NoteSectionProps) => (
  <PropertiesSection title={kind.title}>
    <SelectField
      label="Position"
      options={kind.positions}
      value={fields.position}
      onChange={(position) => onChange({ position })}
    />
    <SelectField
      label="Number format"
      options={numberFormatOptions}
      value={fields.numFmt}
      onChange={(numFmt) => onChange({ numFmt })}
    />
    <NumberField
      label="Start at"
      min={1}
      style={{ width: 60 }}
      value={fields.numStart}
      onChange={(numStart) => onChange({ numStart })}
    />
    <SelectField
      label="Numbering"
      options={kind.restarts}
      value={fields.numRestart}
      onChange={(numRestart) => onChange({ numRestart })}
    />
  </PropertiesSection>
);
