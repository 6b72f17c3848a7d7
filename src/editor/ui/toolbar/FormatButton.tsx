import { memo } from "react";
import { MaterialSymbol } from "../../../ui/icons/MaterialSymbol";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import type { FormatAction } from "./formatAction";
import type { FormatButtonOption } from "./formatButtons";

interface FormatButtonProps {
  option: FormatButtonOption;
  active?: boolean;
  disabled: boolean;
  onFormat: (action: FormatAction) => void;
}

export const FormatButton = memo(function FormatButton(props: FormatButtonProps) {
  const { option, active, disabled, onFormat } = props;
  const { action, icon, name, shortcut } = option;
  return (
    <ToolbarButton
      title={shortcut ? `${name} (${shortcut})` : name}
      ariaLabel={name}
      active={active}
      disabled={disabled}
      onClick={() => onFormat(action)}
    >
      <MaterialSymbol name={icon} />
    </ToolbarButton>
  );
});
