/*
 * Draws the toolbar's controls for a selected picture: the wrapping, and the transforms and the
 * properties where the owner handles them. It keeps no state; each choice goes straight to a
 * callback.
 */
import { memo } from "react";
import { MaterialSymbol } from "../../../../ui/icons/MaterialSymbol";
import { ToolbarButton } from "../../../../ui/toolbar/ToolbarButton";
import { ToolbarGroup } from "../../../../ui/toolbar/ToolbarGroup";
import { ImageTransformDropdown } from "./ImageTransformDropdown";
import { ImageWrapDropdown } from "./ImageWrapDropdown";
import type { ImageWrapping, TransformValue, WrapValue } from "./imageOptions";

interface ImageGroupProps {
  imageContext: ImageWrapping;
  disabled: boolean;
  onWrapType: (value: WrapValue) => void;
  /**
   * Without this callback its control is left out, not switched off; the same holds for
   * onOpenProperties.
   */
  onTransform?: (value: TransformValue) => void;
  onOpenProperties?: () => void;
}

/**
 * Because of memo it is drawn again only when a prop changes, which helps only while the callbacks
 * keep their identity, as those of useToolbarActions do.
 */
export const ImageGroup = memo(function ImageGroup(props: ImageGroupProps) {
  const { imageContext, disabled, onWrapType, onTransform, onOpenProperties } = props;
  return (
    <ToolbarGroup label="Image">
      <ImageWrapDropdown imageContext={imageContext} onChange={onWrapType} disabled={disabled} />
      {onTransform && <ImageTransformDropdown onTransform={onTransform} disabled={disabled} />}
      {onOpenProperties && (
        <ToolbarButton
          title="Image properties (alt text, border)..."
          ariaLabel="Image properties"
          disabled={disabled}
          onClick={onOpenProperties}
        >
          <MaterialSymbol name="tune" />
        </ToolbarButton>
      )}
    </ToolbarGroup>
  );
});
