/*
 * Shows a tile for each world map background and reports the value of the one that is clicked. A
 * tile is painted as a sample of its background: the picture, 1100px wide and centred over the
 * base, or the base alone where there is no picture. The pressed tile is found by comparing with
 * `value`, so a value that is not among the options leaves none pressed.
 */
import "./WorldMapBackgroundField.css";
import { WORLD_MAP_BG_OPTIONS } from "../../../components/editor/worldMapBackgrounds";
import { Field } from "../../../ui/Field";

interface WorldMapBackgroundFieldProps {
  value: string;
  onChange: (value: string) => void;
}

export const WorldMapBackgroundField = ({ value, onChange }: WorldMapBackgroundFieldProps) => (
  <Field label="World Map Background" hint="Choose the surface your world-building graph sits on.">
    {(control) => (
      // biome-ignore lint/a11y/useSemanticElements: a fieldset has no label above its frame.
      <div {...control} role="group" aria-label="World Map Background" className="map-tiles">
        {WORLD_MAP_BG_OPTIONS.map(({ value: tile, label, base, image }) => (
          <button
            key={tile}
            type="button"
            title={label}
            aria-pressed={tile === value}
            style={{ background: image ? `url("${image}") center / 1100px ${base}` : base }}
            onClick={() => onChange(tile)}
          >
            <span>{label}</span>
          </button>
        ))}
      </div>
    )}
  </Field>
);
