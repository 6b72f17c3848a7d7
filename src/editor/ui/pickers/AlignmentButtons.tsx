/*
 * Offers the paragraph alignments as a dropdown of icons and reports the chosen one. The trigger
 * takes its icon and tooltip from the option that matches the value.
 */
import { memo } from "react";
import { IconGridDropdown } from "../../../ui/toolbar/IconGridDropdown";
import { ALIGNMENT_OPTIONS, type Alignment } from "../options/paragraphs";

interface AlignmentButtonsProps {
  value?: string;
  onChange?: (alignment: Alignment) => void;
  disabled?: boolean;
}

export const AlignmentButtons = memo(function AlignmentButtons(props: AlignmentButtonsProps) {
  const { value = "left", onChange, disabled } = props;
  const current = ALIGNMENT_OPTIONS.find((option) => option.value === value);
  // An unknown value borrows the first option's face, though `activeValue` still receives the
  // value itself.
  const shown = current ?? ALIGNMENT_OPTIONS[0];
  return (
    <IconGridDropdown
      options={CHOICES}
      activeValue={value}
      triggerIcon={shown.iconName}
      tooltipContent={withShortcut(shown)}
      disabled={disabled}
      onSelect={(alignment) => onChange?.(alignment)}
    />
  );
});

const withShortcut = ({ label, shortcut }: (typeof ALIGNMENT_OPTIONS)[number]) =>
  `${label} (${shortcut})`;

/**
 * Must stand below `withShortcut`, which it calls while the module loads.
 */
const CHOICES = ALIGNMENT_OPTIONS.map((option) => ({ ...option, label: withShortcut(option) }));
