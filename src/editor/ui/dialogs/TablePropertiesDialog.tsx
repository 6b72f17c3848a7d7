/*
 * Edits a table's width, the unit of that width and the alignment. Missing properties get defaults
 * when the dialog opens, the controls change the fields, and applying hands back a complete record
 * in which the width is null for the automatic kind and a whole number otherwise.
 */
import { SelectField } from "../../../ui/select/SelectField";
import { NumberField } from "../../../ui/TextField";
import type { TablePropsUpdate } from "../../schema/tables/changeTable";
import {
  PropertiesDialog,
  type PropertiesDialogProps,
  PropertiesSection,
} from "./PropertiesDialog";
import { useDialogFields } from "./useDialogFields";

interface TablePropertiesDialogProps extends PropertiesDialogProps<Required<TablePropsUpdate>> {
  currentProps?: TablePropsUpdate;
}

const WIDTH_TYPES = [
  { value: "auto", label: "Auto" },
  { value: "dxa", label: "Fixed (twips)" },
  { value: "pct", label: "Percentage" },
];

/** All of the text's width, in fiftieths of a percent. More twips than that are no percentage. */
const WHOLE = 5000;

const ALIGNMENTS = [
  { value: "left", label: "Left" },
  { value: "center", label: "Center" },
  { value: "right", label: "Right" },
] as const;

export const TablePropertiesDialog = ({ isOpen, ...props }: TablePropertiesDialogProps) =>
  isOpen && <OpenDialog {...props} />;

function OpenDialog(props: Omit<TablePropertiesDialogProps, "isOpen">) {
  const { onClose, onApply, currentProps = {} } = props;
  const { width, widthType, justification } = currentProps;
  // Because of ||, a width of null and an empty type fall back to the defaults just as missing
  // ones do.
  const [fields, change] = useDialogFields([width, widthType, justification], () => ({
    widthType: widthType || "auto",
    width: (width || 0) as number | undefined, // undefined while the field is empty
    justification: justification || "left",
  }));
  // Hides the width field and makes the width null on applying, while the number stays in the
  // fields and comes back when another type is chosen.
  const isAuto = fields.widthType === "auto";
  const isPercentage = fields.widthType === "pct";
  return (
    <PropertiesDialog
      title="Table Properties"
      label="Table properties"
      onClose={onClose}
      onApply={() =>
        onApply({
          // The file format has whole numbers only.
          width: isAuto ? null : Math.round(fields.width ?? 0),
          widthType: fields.widthType,
          justification: fields.justification,
        })
      }
    >
      <PropertiesSection>
        <SelectField
          label="Width type"
          options={WIDTH_TYPES}
          value={fields.widthType}
          onChange={(changed) => {
            // The number is kept across units and not converted: 9000 twips become 5000 when
            // percentage is chosen, 1200 stay 1200, and going back does not restore the 9000. An
            // empty field counts as 0 here.
            const { width = 0 } = fields;
            change({
              widthType: changed,
              width: changed === "pct" ? Math.min(width, WHOLE) : width,
            });
          }}
        />
        {!isAuto && (
          <NumberField
            label="Width"
            unit={isPercentage ? "(50ths of %)" : "tw"}
            min={0}
            step={isPercentage ? 5 : 100}
            value={fields.width}
            onChange={(changed) => change({ width: changed })}
          />
        )}
        <SelectField
          label="Alignment"
          options={ALIGNMENTS}
          value={fields.justification}
          onChange={(changed) => change({ justification: changed })}
        />
      </PropertiesSection>
    </PropertiesDialog>
  );
}
