/*
 * Offers the turns and flips of a picture in a grid and hands the chosen value to onTransform. No
 * value is marked as active, since a transform is something done and not a setting.
 */
import { IconGridDropdown } from "../../../../ui/toolbar/IconGridDropdown";
import { TRANSFORM_OPTIONS, type TransformValue } from "./imageOptions";

interface ImageTransformDropdownProps {
  onTransform: (value: TransformValue) => void;
  disabled?: boolean;
}

export const ImageTransformDropdown = ({ onTransform, disabled }: ImageTransformDropdownProps) => (
  <IconGridDropdown
    options={TRANSFORM_OPTIONS}
    triggerIcon="rotate_right"
    tooltipContent="Transform"
    testId="toolbar-image-transform"
    disabled={disabled}
    onSelect={onTransform}
  />
);
