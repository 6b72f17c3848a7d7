/*
 * Shows the type filters, the buttons for arranging and the choice of note size. It holds no
 * state: the current values come in as props and changes go out through callbacks, so the parent
 * decides what follows. The filter is kept as the set of hidden types, which means that a ticked
 * box stands for a type that is not in the set, "All" sends an empty set and "None" a full one.
 */
import { Button } from "../../ui/Button";
import { Checkbox } from "../../ui/Checkbox";
import { SelectField } from "../../ui/select/SelectField";
import { Tooltip } from "../../ui/Tooltip";
import { NODE_SIZE_MODE_OPTIONS, type NodeSizeMode } from "./graph/nodeSizeScale";
import { NODE_TYPES, type NodeType } from "./graph/nodeTypes";
import { TypeSwatch } from "./TypeSwatch";

interface MapControlsProps {
  hiddenTypes: ReadonlySet<NodeType>;
  onHiddenTypesChange: (types: ReadonlySet<NodeType>) => void;
  sizeMode: NodeSizeMode;
  onSizeModeChange: (mode: NodeSizeMode) => void;
  onGroup: () => void;
  onReset: () => void;
}

/** Which notes are shown, where they lie and how large they are. */
export function MapControls(props: MapControlsProps) {
  const { hiddenTypes, onHiddenTypesChange, sizeMode, onSizeModeChange, onGroup, onReset } = props;
  const toggle = (type: NodeType) => {
    // Works on a copy: React compares state by identity, so a parent that got the same set back
    // would not render again.
    const types = new Set(hiddenTypes);
    // delete tells whether the type was in the set, so one call both tests and removes. With Item
    // hidden, toggling Item gives an empty set, and toggling Location gives Item and Location.
    if (!types.delete(type)) types.add(type);
    onHiddenTypesChange(types);
  };
  return (
    <section className="world-map__panel world-map__controls" aria-label="Notes">
      {NODE_TYPES.map((type) => (
        <Checkbox
          key={type}
          label={
            <span>
              <TypeSwatch type={type} isRound />
              {type}
            </span>
          }
          checked={!hiddenTypes.has(type)}
          onChange={() => toggle(type)}
        />
      ))}
      <div className="world-map__buttons">
        <Button onClick={() => onHiddenTypesChange(new Set())}>All</Button>
        <Button onClick={() => onHiddenTypesChange(new Set(NODE_TYPES))}>None</Button>
        <Tooltip content="Arrange notes into type clusters">
          <Button onClick={onGroup}>Group</Button>
        </Tooltip>
        <Tooltip content="Clear saved positions and re-run auto layout">
          <Button onClick={onReset}>Reset</Button>
        </Tooltip>
      </div>
      <SelectField
        label="Note size"
        options={NODE_SIZE_MODE_OPTIONS}
        value={sizeMode}
        onChange={onSizeModeChange}
        hint={NODE_SIZE_MODE_OPTIONS.find(({ value }) => value === sizeMode)?.hint}
      />
    </section>
  );
}
