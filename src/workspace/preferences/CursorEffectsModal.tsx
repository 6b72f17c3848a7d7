import "./CursorEffectsModal.css";
import { ChoiceField } from "./fields/ChoiceField";
import { SliderField } from "./fields/SliderField";
import { SwitchField } from "./fields/SwitchField";
import type { Preferences } from "./preferencesOf";
import { SectionDialog } from "./SectionDialog";

type CursorEffects = Pick<
  Preferences,
  | "cursorEffectsEnabled"
  | "cursorEffectStyle"
  | "cursorEffectSpeedMode"
  | "cursorEffectSize"
  | "caretShape"
  | "typewriterSoundEnabled"
>;

interface CursorEffectsSectionProps extends CursorEffects {
  onChange: (changes: Partial<CursorEffects>) => void;
}

interface CursorEffectsModalProps extends CursorEffectsSectionProps {
  onClose: () => void;
}

const EFFECT_STYLE_OPTIONS = [
  { value: "particle", label: "Particles" },
  { value: "ripple", label: "Ripple" },
  { value: "glow", label: "Glow" },
  { value: "ink", label: "Ink Splash" },
  { value: "typewriter", label: "Typewriter" },
];

const SPEED_MODE_OPTIONS = [
  { value: "adaptive", label: "Adaptive" },
  { value: "consistent", label: "Consistent" },
];

const CARET_SHAPE_OPTIONS = [
  { value: "line", label: "Line" },
  { value: "box", label: "Box" },
];

export const CursorEffectsModal = ({ onClose, ...section }: CursorEffectsModalProps) => (
  <SectionDialog title="Cursor Typing Effects" onClose={onClose}>
    <CursorEffectsSection {...section} />
  </SectionDialog>
);

const CursorEffectsSection = ({ onChange, ...effects }: CursorEffectsSectionProps) => (
  <>
    <SwitchField
      label="Enable cursor effects"
      hint="Show a visual animation around the cursor when you type or delete text. Purely cosmetic — disable to reduce CPU usage."
      checked={effects.cursorEffectsEnabled}
      onChange={(cursorEffectsEnabled) => onChange({ cursorEffectsEnabled })}
    />
    <ChoiceField
      label="Effect Style"
      options={EFFECT_STYLE_OPTIONS}
      value={effects.cursorEffectStyle}
      onChange={(cursorEffectStyle) => onChange({ cursorEffectStyle })}
    />
    <ChoiceField
      label="Speed Sensitivity"
      hint={
        effects.cursorEffectSpeedMode === "adaptive"
          ? "Effects grow more dramatic during fast typing bursts."
          : "Same animation intensity regardless of typing speed."
      }
      options={SPEED_MODE_OPTIONS}
      value={effects.cursorEffectSpeedMode}
      onChange={(cursorEffectSpeedMode) => onChange({ cursorEffectSpeedMode })}
    />
    <SliderField
      label={`Effect Size: ${effects.cursorEffectSize.toFixed(1)}x`}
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
      value={effects.cursorEffectSize}
      onChange={(cursorEffectSize) => onChange({ cursorEffectSize })}
    />
    <ChoiceField
      label="Cursor Shape"
      hint="Line shows a thin vertical bar at the cursor position. Box shows a block cursor."
      options={CARET_SHAPE_OPTIONS}
      value={effects.caretShape}
      onChange={(caretShape) => onChange({ caretShape })}
    />
    <SwitchField
      label="Typewriter Sound"
      hint="Play a key-clack sound while typing. Only applies when the Typewriter effect style is selected."
      checked={effects.typewriterSoundEnabled}
      onChange={(typewriterSoundEnabled) => onChange({ typewriterSoundEnabled })}
    />
  </>
);
