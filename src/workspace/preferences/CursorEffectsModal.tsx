/*
 * Offers the choices for the animation around the cursor, its size and sound, and the shape of the
 * caret. It holds no state: for each preference it asks the given function for the value and the
 * change handler and spreads both into a field. A change therefore lands in the state of whoever
 * opened the dialog, and closing neither stores nor undoes it.
 */
import "./CursorEffectsModal.css";
import { ChoiceField } from "./fields/ChoiceField";
import { SliderField } from "./fields/SliderField";
import { SwitchField } from "./fields/SwitchField";
import type { ControlOf } from "./preferencesOf";
import { SectionDialog } from "./SectionDialog";

interface CursorEffectsSectionProps {
  /**
   * Gives value and handler for the preference of that name. The names used below must exist among
   * the preferences.
   */
  control: ControlOf;
}

interface CursorEffectsModalProps extends CursorEffectsSectionProps {
  onClose: () => void;
}

/**
 * The value is what is kept and the label is what is read here. The summary in the preferences is
 * made from the value, so "ink" is "Ink Splash" here but "Ink" there.
 */
const EFFECT_STYLE_OPTIONS = [
  { value: "particle", label: "Particles" },
  { value: "ripple", label: "Ripple" },
  { value: "glow", label: "Glow" },
  { value: "ink", label: "Ink Splash" },
  { value: "typewriter", label: "Typewriter" },
];

/**
 * The hint of this field compares with "adaptive", so that value can't be renamed here alone.
 * Anything else gets the hint for the same intensity.
 */
const SPEED_MODE_OPTIONS = [
  { value: "adaptive", label: "Adaptive" },
  { value: "consistent", label: "Consistent" },
];

const CARET_SHAPE_OPTIONS = [
  { value: "line", label: "Line" },
  { value: "box", label: "Box" },
];

export const CursorEffectsModal = ({ control, onClose }: CursorEffectsModalProps) => (
  <SectionDialog title="Cursor Typing Effects" onClose={onClose}>
    <CursorEffectsSection control={control} />
  </SectionDialog>
);

/**
 * No field is disabled while the effects are off, so a style can be chosen beforehand and the
 * caret shape stays within reach. The size is cut to one decimal, in line with its step of 0.1: a
 * value such as 1.2000000000000002 is shown as 1.2x.
 */
const CursorEffectsSection = ({ control }: CursorEffectsSectionProps) => (
  <>
    <SwitchField
      label="Enable cursor effects"
      hint="Show a visual animation around the cursor when you type or delete text. Purely cosmetic — disable to reduce CPU usage."
      {...control("cursorEffectsEnabled")}
    />
    <ChoiceField
      label="Effect Style"
      options={EFFECT_STYLE_OPTIONS}
      {...control("cursorEffectStyle")}
    />
    <ChoiceField
      label="Speed Sensitivity"
      hint={
        control("cursorEffectSpeedMode").value === "adaptive"
          ? "Effects grow more dramatic during fast typing bursts."
          : "Same animation intensity regardless of typing speed."
      }
      options={SPEED_MODE_OPTIONS}
      {...control("cursorEffectSpeedMode")}
    />
    <SliderField
      label={`Effect Size: ${control("cursorEffectSize").value.toFixed(1)}x`}
      hint={
        <>
          <span className="effect-size__ends">
            <span>1× (Small)</span> <span>4× (Large)</span>
          </span>
          Scales how large the particle, ripple, glow, or ink effects appear. Typewriter effect is
          not affected.
        </>
      }
      min={1}
      max={4}
      step={0.1}
      {...control("cursorEffectSize")}
    />
    <ChoiceField
      label="Cursor Shape"
      hint="Line shows a thin vertical bar at the cursor position. Box shows a block cursor."
      options={CARET_SHAPE_OPTIONS}
      {...control("caretShape")}
    />
    <SwitchField
      label="Typewriter Sound"
      hint="Play a key-clack sound while typing. Only applies when the Typewriter effect style is selected."
      {...control("typewriterSoundEnabled")}
    />
  </>
);
