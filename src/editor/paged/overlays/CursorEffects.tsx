/*
 * Draws a short animation at the caret for new edits. After each render the layer hands the
 * current edit to a spawner that lives as long as the layer does, and an effect that comes back
 * joins the state list. Each listed effect is an element that leaves the list when its CSS
 * animation ends, so the stylesheet decides how long it lives.
 */
import "./CursorEffects.css";
import { useEffect, useState } from "react";
import type { CursorEffectsConfig } from "../pipeline/cursorEffectsConfig";
import {
  type EffectIntensity,
  EffectSpawner,
  type PaintedEdit,
  type TypingEffect,
} from "./EffectSpawner";

declare module "react" {
  interface CSSProperties {
    "--effect-size"?: number;
  }
}

const DEFAULT_COLOR = "rgba(56, 152, 236, 0.9)";
/** Effects alive at once. */
const MAX_EFFECTS = 8;
const PARTICLE_COUNTS: Record<EffectIntensity, number> = { low: 6, medium: 8, high: 10 };

interface CursorEffectsProps extends PaintedEdit {
  config: CursorEffectsConfig | null;
}

/** Accompanies what is typed with a short animation at the caret. */
export const CursorEffects = ({ config, ...edit }: CursorEffectsProps) =>
  config?.enabled && <EffectsLayer config={config} edit={edit} />;

interface EffectsLayerProps {
  config: CursorEffectsConfig;
  edit: PaintedEdit;
}

function EffectsLayer({ config, edit }: EffectsLayerProps) {
  // The initializer runs once per mount, so the edit already painted when the effects are switched
  // on counts as seen and gets no animation.
  const [spawner] = useState(() => new EffectSpawner(edit.editSeq));
  const [effects, setEffects] = useState<readonly TypingEffect[]>([]);
  // Runs after every render on purpose: an edit refused for coming too early, or without a caret,
  // gets another chance at the next one. The render caused by `setEffects` ends there, because the
  // spawner returns null for an edit it has already served.
  useEffect(() => {
    const effect = spawner.spawn(config, edit);
    // With eight alive, a ninth pushes out the oldest, even in mid-animation.
    if (effect) setEffects((before) => [...before, effect].slice(-MAX_EFFECTS));
  });
  const handleAnimationEnd = (id: number) =>
    setEffects((before) => before.filter((effect) => effect.id !== id));

  const { size = 1, color = DEFAULT_COLOR } = config;
  return (
    <div
      className="cursor-effects-container"
      aria-hidden="true"
      style={{ "--effect-size": size, color }}
    >
      {effects.map((effect) => (
        <EffectElement key={effect.id} effect={effect} onAnimationEnd={handleAnimationEnd} />
      ))}
    </div>
  );
}

interface EffectElementProps {
  effect: TypingEffect;
  onAnimationEnd: (id: number) => void;
}

function EffectElement({ effect, onAnimationEnd }: EffectElementProps) {
  const { id, x: left, y: top, style } = effect;
  const className = `cursor-effect cursor-effect--${style}`;
  const end = () => onAnimationEnd(id);
  if (effect.style === "typewriter") {
    const { width, height } = effect;
    return <div className={className} style={{ left, top, width, height }} onAnimationEnd={end} />;
  }
  const gradedClassName = `${className} cursor-effect--intensity-${effect.intensity}`;
  if (effect.style !== "particle") {
    return <div className={gradedClassName} style={{ left, top }} onAnimationEnd={end} />;
  }
  // The particles share one wrapper, and `animationend` bubbles, so the first particle to finish
  // removes them all. Their turns are spread evenly: of eight, the one at index 2 is rotated by
  // 0.25 turn.
  const count = PARTICLE_COUNTS[effect.intensity];
  return (
    <div style={{ position: "absolute", left, top }} onAnimationEnd={end}>
      {Array.from({ length: count }, (_, index) => (
        <div
          // biome-ignore lint/suspicious/noArrayIndexKey: the particles differ in nothing else.
          key={index}
          className={gradedClassName}
          style={{ rotate: `${index / count}turn` }}
        />
      ))}
    </div>
  );
}
