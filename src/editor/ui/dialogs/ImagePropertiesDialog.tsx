/*
 * Edits a picture's alternative text and border. The optional properties become complete field
 * values when the dialog opens, the controls change those through one shared function, and
 * applying turns them back into properties that leave out whatever has no value. Applying happens
 * from the frame and from Enter in the text area, and both ways hand over the properties before
 * closing. Nothing reaches the owner before that; the border preview is drawn from the fields
 * alone.
 */
import "./ImagePropertiesDialog.css";
import { SelectField } from "../../../ui/select/SelectField";
import { NumberField, TextArea, TextField } from "../../../ui/TextField";
import {
  PropertiesDialog,
  type PropertiesDialogProps,
  PropertiesSection,
} from "./PropertiesDialog";
import { useDialogFields } from "./useDialogFields";

/** A field that is left out takes the property from the picture. */
export interface ImagePropertiesData {
  alt?: string;
  /** Pixels. */
  borderWidth?: number;
  /** "#" and six digits. */
  borderColor?: string;
  /** As in CSS. */
  borderStyle?: string;
}

interface ImagePropertiesDialogProps extends PropertiesDialogProps<ImagePropertiesData> {
  currentData?: ImagePropertiesData;
}

const BORDER_STYLES = [
  { value: "solid", label: "Solid" },
  { value: "dashed", label: "Dashed" },
  { value: "dotted", label: "Dotted" },
  { value: "double", label: "Double" },
  { value: "groove", label: "Groove" },
  { value: "ridge", label: "Ridge" },
  { value: "inset", label: "Inset" },
  { value: "outset", label: "Outset" },
];

const BLACK = "#000000";

/**
 * Closing unmounts the inner component and its fields with it, so what was typed and not applied
 * is gone at the next opening.
 */
export const ImagePropertiesDialog = ({ isOpen, ...props }: ImagePropertiesDialogProps) =>
  isOpen && <OpenDialog {...props} />;

interface ImageFields {
  alt: string;
  /** Undefined while its field is empty. */
  width: number | undefined;
  /**
   * Holds whatever was typed, even a half-written "#12", and is checked only where it is used.
   */
  color: string;
  style: string;
}

function OpenDialog(props: Omit<ImagePropertiesDialogProps, "isOpen">) {
  const { onClose, onApply, currentData = {} } = props;
  const { alt, borderWidth, borderColor, borderStyle } = currentData;
  // The four values are compared one by one, so a new currentData object with equal values does
  // not wipe out what has been typed.
  const [fields, change] = useDialogFields<ImageFields>(
    [alt, borderWidth, borderColor, borderStyle],
    () => ({
      alt: alt ?? "",
      width: borderWidth ?? 0,
      color: borderColor ?? BLACK,
      style: borderStyle ?? "solid",
    }),
  );
  const { width = 0, color, style } = fields;
  const apply = () => onApply(toImageProperties(fields));
  return (
    <PropertiesDialog
      title="Image Properties"
      label="Image properties"
      onClose={onClose}
      onApply={apply}
    >
      <TextArea
        label="Alt Text"
        className="docx-image-alt"
        placeholder="Describe this image for accessibility..."
        value={fields.alt}
        onChange={({ target }) => change({ alt: target.value })}
        onKeyDown={(event) => {
          // Shift+Enter stays a line break in the text, and an Enter that ends an input method's
          // composition must not apply a half-written word.
          if (event.key !== "Enter" || event.shiftKey || event.nativeEvent.isComposing) return;
          event.preventDefault();
          apply();
          onClose();
        }}
      />
      <PropertiesSection title="Border">
        <NumberField
          label="Width"
          unit="px"
          min={0}
          max={20}
          step={0.5}
          value={fields.width}
          onChange={(changed) => change({ width: changed })}
        />
        <SelectField
          label="Style"
          options={BORDER_STYLES}
          value={style}
          onChange={(changed) => change({ style: changed })}
        />
        <div className="docx-image-color">
          <TextField
            label="Color"
            aria-invalid={isColor(color) ? undefined : true}
            value={color}
            onChange={({ target }) => change({ color: target.value })}
          />
          <input
            type="color"
            aria-label="Choose a color"
            value={isColor(color) ? color : BLACK}
            onChange={({ target }) => change({ color: target.value })}
          />
        </div>
        {width > 0 && (
          <div className="docx-image-border" style={{ border: `${width}px ${style} ${color}` }}>
            Preview
          </div>
        )}
      </PropertiesSection>
    </PropertiesDialog>
  );
}

/**
 * A width of 0 or an empty one drops the border altogether. Width 2 with the color "red" gives
 * borderWidth 2 and the style, but no borderColor.
 */
function toImageProperties({ alt, width = 0, color, style }: ImageFields): ImagePropertiesData {
  return {
    ...(alt && { alt }),
    ...(width > 0 && {
      borderWidth: width,
      borderStyle: style,
      ...(isColor(color) && { borderColor: color }),
    }),
  };
}

/**
 * Neither the short form "#fff" nor a name such as "red" passes.
 */
const isColor = (text: string) => /^#[\da-f]{6}$/i.test(text);
