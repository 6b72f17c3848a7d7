/*
 * Shows how the picture is wrapped, on the trigger and in the grid, and reports another choice
 * through onChange.
 */
import { IconGridDropdown } from "../../../../ui/toolbar/IconGridDropdown";
import {
  getActiveWrapValue,
  type ImageWrapping,
  WRAP_OPTIONS,
  type WrapValue,
} from "./imageOptions";

interface ImageWrapDropdownProps {
  imageContext: ImageWrapping;
  onChange: (value: WrapValue) => void;
  disabled?: boolean;
}

export function ImageWrapDropdown({ imageContext, onChange, disabled }: ImageWrapDropdownProps) {
  const activeValue = getActiveWrapValue(imageContext);
  // A wrapping that isn't on offer finds no entry; the first one then lends the trigger its icon
  // and label, while no option in the grid matches activeValue.
  const { label, iconName } =
    WRAP_OPTIONS.find(({ value }) => value === activeValue) ?? WRAP_OPTIONS[0];
  return (
    <IconGridDropdown
      options={WRAP_OPTIONS}
      activeValue={activeValue}
      triggerIcon={iconName}
      tooltipContent={`Wrap: ${label}`}
      testId="toolbar-image-wrap"
      disabled={disabled}
      onSelect={onChange}
    />
  );
}
