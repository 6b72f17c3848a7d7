import { useState } from "react";
import { TWIPS_PER_INCH } from "../../model/units";
import { NumberField } from "../../ui/TextField";

interface MarginFieldProps {
  label: string;
  twips: number;
  disabled: boolean;
  onChange: (twips: number) => void;
}

const MAX_INCHES = 4;

/** A margin in inches. */
export function MarginField({ label, twips, disabled, onChange }: MarginFieldProps) {
  // A number that is still being typed is not tidied up: "1." becomes "1.5".
  const [typed, setTyped] = useState<{ inches?: number } | null>(null);
  const isAsTyped = typed && Math.round(inTwips(typed.inches)) === twips;
  return (
    <NumberField
      label={label}
      unit="in"
      min={0.25}
      max={MAX_INCHES}
      step={0.05}
      disabled={disabled}
      value={isAsTyped ? typed.inches : Math.round((twips / TWIPS_PER_INCH) * 100) / 100}
      onChange={(inches) => {
        setTyped({ inches });
        onChange(clampTwips(inTwips(inches)));
      }}
      onBlur={() => setTyped(null)}
    />
  );
}

const inTwips = (inches = 0) => inches * TWIPS_PER_INCH;

/** Whole twips, and no more than a margin can have. */
const clampTwips = (twips: number) => Math.min(Math.max(Math.round(twips), 0), inTwips(MAX_INCHES));
