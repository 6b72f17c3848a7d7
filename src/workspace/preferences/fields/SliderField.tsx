/*
 * Shows a slider inside a labelled field: the label and hint go to the field, while the value,
 * range, step and handler pass through to the slider.
 */
import type { ReactNode } from "react";
import { Field } from "../../../ui/Field";
import { Slider } from "../../../ui/Slider";

interface SliderFieldProps {
  label: string;
  hint: ReactNode;
  value: number;
  min: number;
  max: number;
  step: number;
  onChange: (value: number) => void;
}

export const SliderField = ({ label, hint, ...rest }: SliderFieldProps) => (
  <Field label={label} hint={hint}>
    {(control) => <Slider {...control} {...rest} />}
  </Field>
);
