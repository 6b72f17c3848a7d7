/*
 * Edits where a floating picture stands and how far the text keeps from it. The two axes share one
 * component and one hook, and differ only in the constants that give their defaults and choices.
 * An axis is either aligned or offset by pixels; the fields hold both values and `mode` says which
 * one counts. Applying builds a complete position from the three groups of fields, with 0 for
 * numbers left empty.
 */
import { SelectField } from "../../../ui/select/SelectField";
import { NumberField } from "../../../ui/TextField";
import {
  PropertiesDialog,
  type PropertiesDialogProps,
  PropertiesSection,
} from "./PropertiesDialog";
import { useDialogFields } from "./useDialogFields";

/** `relativeTo` and `align` in the words of the file format; `posOffset` is pixels. */
export type AxisPosition = { relativeTo: string } & ({ align: string } | { posOffset: number });

/** Where a floating picture stands, and how many pixels the text keeps from it. */
export interface ImagePositionData {
  horizontal: AxisPosition;
  vertical: AxisPosition;
  distTop: number;
  distBottom: number;
  distLeft: number;
  distRight: number;
}

/**
 * Looser than `AxisPosition`: any part may be missing, and both `align` and `posOffset` may be
 * given. `useAxisFields` settles which one holds.
 */
interface CurrentAxisPosition {
  relativeTo?: string;
  align?: string;
  posOffset?: number;
}

interface ImagePositionDialogProps extends PropertiesDialogProps<ImagePositionData> {
  currentData?: Partial<Omit<ImagePositionData, "horizontal" | "vertical">> & {
    horizontal?: CurrentAxisPosition;
    vertical?: CurrentAxisPosition;
  };
}

/**
 * The values are those of `mode` in `AxisFields`, and decide which input `AxisSection` shows.
 */
const MODES = [
  { value: "align", label: "Alignment" },
  { value: "offset", label: "Offset" },
] as const;

/**
 * `references` and `defaults` differ from those of the other axis: "column" and "character" exist
 * only here, "paragraph" and "line" only there. A default must be among the choices of its own
 * axis.
 */
const HORIZONTAL = {
  title: "Horizontal",
  defaults: { mode: "align", align: "center", offset: 0, relativeTo: "column" } as const,
  alignments: [
    { value: "left", label: "Left" },
    { value: "center", label: "Center" },
    { value: "right", label: "Right" },
  ],
  references: [
    { value: "page", label: "Page" },
    { value: "column", label: "Column" },
    { value: "margin", label: "Margin" },
    { value: "character", label: "Character" },
  ],
};

const VERTICAL = {
  title: "Vertical",
  defaults: { mode: "align", align: "top", offset: 0, relativeTo: "paragraph" } as const,
  alignments: [
    { value: "top", label: "Top" },
    { value: "center", label: "Center" },
    { value: "bottom", label: "Bottom" },
  ],
  references: [
    { value: "page", label: "Page" },
    { value: "margin", label: "Margin" },
    { value: "paragraph", label: "Paragraph" },
    { value: "line", label: "Line" },
  ],
};

/**
 * Drives both the inputs and the keys of `Distances`. Another side also has to be added to the
 * initial fields and to `apply`, which name each one.
 */
const SIDES = [
  { name: "distTop", label: "Top" },
  { name: "distBottom", label: "Bottom" },
  { name: "distLeft", label: "Left" },
  { name: "distRight", label: "Right" },
] as const;

/**
 * Mounts the inner component only while the dialog is open, so the hooks start afresh each time.
 */
export const ImagePositionDialog = ({ isOpen, ...props }: ImagePositionDialogProps) =>
  isOpen && <OpenDialog {...props} />;

function OpenDialog(props: Omit<ImagePositionDialogProps, "isOpen">) {
  const { onClose, onApply, currentData = {} } = props;
  const [horizontal, changeHorizontal] = useAxisFields(HORIZONTAL, currentData.horizontal);
  const [vertical, changeVertical] = useAxisFields(VERTICAL, currentData.vertical);
  const { distTop, distBottom, distLeft, distRight } = currentData;
  // Listed one by one, because `currentData` may be a new object at every render, as its default
  // `{}` is.
  const [distances, changeDistances] = useDialogFields<Distances>(
    [distTop, distBottom, distLeft, distRight],
    () => ({
      distTop: distTop ?? 0,
      distBottom: distBottom ?? 0,
      distLeft: distLeft ?? 0,
      distRight: distRight ?? 0,
    }),
  );
  // The distances need their 0 a second time: the fields started with numbers, but an emptied
  // input has since made them undefined.
  const apply = () =>
    onApply({
      horizontal: toAxisPosition(horizontal),
      vertical: toAxisPosition(vertical),
      distTop: distances.distTop ?? 0,
      distBottom: distances.distBottom ?? 0,
      distLeft: distances.distLeft ?? 0,
      distRight: distances.distRight ?? 0,
    });
  return (
    <PropertiesDialog
      title="Image Position"
      label="Image position"
      onClose={onClose}
      onApply={apply}
    >
      <AxisSection axis={HORIZONTAL} fields={horizontal} onChange={changeHorizontal} />
      <AxisSection axis={VERTICAL} fields={vertical} onChange={changeVertical} />
      <PropertiesSection title="Distance from text (px)">
        {SIDES.map(({ name, label }) => (
          <NumberField
            key={name}
            label={label}
            min={0}
            step="any"
            value={distances[name]}
            onChange={(distance) => changeDistances({ [name]: distance })}
          />
        ))}
      </PropertiesSection>
    </PropertiesDialog>
  );
}

/** A number is undefined while its field is empty. */
type Distances = Record<(typeof SIDES)[number]["name"], number | undefined>;

/**
 * Keeps `align` and `offset` side by side, so switching the mode does not by itself lose the other
 * value.
 */
interface AxisFields {
  mode: "align" | "offset";
  align: string;
  offset: number | undefined;
  relativeTo: string;
}

/**
 * The default applies only when the axis is undefined. `noPosition` is declared further down, but
 * read only when the hook runs, after the module has loaded.
 */
function useAxisFields({ defaults }: typeof HORIZONTAL | typeof VERTICAL, current = noPosition) {
  const { align, posOffset, relativeTo } = current;
  // Starts from the fields passed in, or the axis defaults if there are none, and overwrites what
  // the current position states. `align` wins over `posOffset`. The test against undefined lets an
  // offset of 0 count: on the horizontal axis `{ posOffset: 0 }` gives mode "offset", offset 0,
  // and still align "center" and "column" from the defaults.
  return useDialogFields<AxisFields>([align, posOffset, relativeTo], (before = defaults) => ({
    ...before,
    ...(relativeTo && { relativeTo }),
    ...(align
      ? { mode: "align", align }
      : posOffset !== undefined && { mode: "offset", offset: posOffset }),
  }));
}

const noPosition: CurrentAxisPosition = {};

/**
 * Passes on only the value that the mode selects. An empty offset counts as 0, so `{ mode:
 * "offset", offset: undefined, relativeTo: "page" }` gives `{ relativeTo: "page", posOffset: 0 }`.
 */
const toAxisPosition = ({ mode, align, offset = 0, relativeTo }: AxisFields): AxisPosition =>
  mode === "align" ? { relativeTo, align } : { relativeTo, posOffset: offset };

interface AxisSectionProps {
  axis: typeof HORIZONTAL | typeof VERTICAL;
  fields: AxisFields;
  /**
   * Gets only the field that changed; the others must be kept by whoever holds the fields.
   */
  onChange: (changes: Partial<AxisFields>) => void;
}

/**
 * The second of the three columns changes with the mode. The offset has no minimum, unlike the
 * distances, so it may be negative.
 */
const AxisSection = ({ axis, fields, onChange }: AxisSectionProps) => (
  <PropertiesSection title={axis.title} columns={3}>
    <SelectField
      label="Position"
      options={MODES}
      value={fields.mode}
      onChange={(mode) => onChange({ mode })}
    />
    {fields.mode === "align" ? (
      <SelectField
        label="Align"
        options={axis.alignments}
        value={fields.align}
        onChange={(align) => onChange({ align })}
      />
    ) : (
      <NumberField
        label="Offset (px)"
        step="any"
        value={fields.offset}
        onChange={(offset) => onChange({ offset })}
      />
    )}
    <SelectField
      label="Relative to"
      options={axis.references}
      value={fields.relativeTo}
      onChange={(relativeTo) => onChange({ relativeTo })}
    />
  </PropertiesSection>
);
