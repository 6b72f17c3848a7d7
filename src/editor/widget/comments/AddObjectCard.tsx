/*
 * A small form beside the page that turns selected words into a story object. The fields live in
 * local state, starting from the selected words as the name, and are handed trimmed to onAdd. When
 * that succeeds the card asks to be closed; when it fails the message is shown and what was typed
 * stays for another try.
 */
import "./AddObjectCard.css";
import { MapPin, User } from "lucide-react";
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from "react";
import { Button } from "../../../ui/Button";
import { keepFocus } from "../../../ui/keepFocus";
import { Notice } from "../../../ui/Notice";
import { TextArea, TextField } from "../../../ui/TextField";
import type { AddObject } from "../DocxEditorProps";
import { getColumnStyle } from "./reviewColumn";
import { takeFocus } from "./sidebar/takeFocus";

/**
 * The keys are also the values given to onAdd, so they have to match the types that AddObject
 * accepts. The texts beside them are only for display.
 */
const TYPES = {
  Character: {
    label: "👤 Character",
    Icon: User,
    name: "Name, e.g. Mara Ellison",
    description: "Brief description (optional)…",
    role: "Role, e.g. Protagonist (optional)",
  },
  Location: {
    label: "📍 Location",
    Icon: MapPin,
    name: "Name, e.g. Juniper Row",
    description: "Brief description of this location (optional)…",
    role: "Significance, e.g. Primary setting (optional)",
  },
};

/**
 * Sets the order of the buttons. A new type has to be added here as well as in TYPES, or it can't
 * be chosen.
 */
const TYPE_NAMES = ["Character", "Location"] as const;

/**
 * Used only when top is null; a top of 0 is kept, since ?? does not replace it.
 */
const DEFAULT_TOP = 60;

interface AddObjectCardProps {
  /** The selected words, which usually are its name. */
  initialName: string;
  top: number | null;
  /** Of the page, as it is on the screen. */
  pageWidth: number;
  onAdd: AddObject;
  onClose: () => void;
}

/** Makes a story object, a person or a place, of a name in the text. */
export function AddObjectCard(props: AddObjectCardProps) {
  const { initialName, top, pageWidth, onAdd, onClose } = props;
  const [type, setType] = useState<keyof typeof TYPES>("Character");
  const [name, setName] = useState(initialName);
  const [description, setDescription] = useState("");
  const [role, setRole] = useState("");
  const [isSubmitting, setIsSubmitting] = useState(false);
  const [error, setError] = useState("");
  // Only the hints follow the type. What has been typed into the fields stays when the author
  // switches.
  const texts = TYPES[type];
  const card = useRef<HTMLElement>(null);
  const nameField = useRef<HTMLInputElement>(null);
  // Runs once, after mounting and before the browser paints. With "nearest" the view scrolls only
  // as far as needed, and not at all when the card is fully visible.
  useLayoutEffect(() => {
    takeFocus(nameField.current);
    card.current?.scrollIntoView({ block: "nearest", inline: "nearest" });
  }, []);

  const submit = async () => {
    // A name of blanks alone counts as none, just as in the condition that disables the button.
    if (!name.trim()) {
      setError("Name is required.");
      return;
    }
    // Takes away the message of an earlier try, so it does not stand there while the next one
    // runs.
    setError("");
    // Disables both buttons until onAdd has settled, so a second click can't add the object twice.
    setIsSubmitting(true);
    try {
      await onAdd(name.trim(), type, description.trim(), role.trim());
      // The submitting state is not reset here: the owner is expected to remove the card on
      // onClose.
      onClose();
    } catch (failure) {
      // Only an Error brings its own message; a rejection with a plain string, for example, shows
      // the general text.
      setError(failure instanceof Error ? failure.message : "Failed to add. Please try again.");
      setIsSubmitting(false);
    }
  };
  /** Escape leads back to the text, where the name is still selected: from the name only, with nothing lost. */
  const handleKey = (event: KeyboardEvent) => {
    // Escape in the description or the role does not close the card. In the name it does, except
    // during composition with an input method, where the key belongs to the composition.
    const isLeaving = event.key === "Escape" && event.target === nameField.current;
    // Keys typed in the card must not reach the key handlers of the elements around it; only
    // Escape in the name goes on upwards.
    if (!isLeaving) event.stopPropagation();
    else if (!event.nativeEvent.isComposing) onClose();
  };

  return (
    <aside
      ref={card}
      aria-label="New object"
      className="docx-add-object-card"
      style={{ ...getColumnStyle(pageWidth), top: top ?? DEFAULT_TOP }}
      onMouseDown={(event) => {
        keepFocus(event);
        event.stopPropagation();
      }}
      onKeyDown={handleKey}
    >
      <div className="docx-object-types">
        {TYPE_NAMES.map((option) => {
          // Icon is capitalized because JSX would take a lowercase name for an HTML tag. The label
          // is read out as the button's name, while the screen shows the icon and the key.
          const { label, Icon } = TYPES[option];
          return (
            <Button
              key={option}
              size="small"
              aria-label={label}
              aria-pressed={option === type}
              onClick={() => setType(option)}
            >
              {/* Not every machine has a font for the signs of the label. */}
              <Icon size={16} /> {option}
            </Button>
          );
        })}
      </div>
      <TextField
        aria-label="Name"
        placeholder={texts.name}
        value={name}
        ref={nameField}
        aria-invalid={Boolean(error) && !name.trim()}
        onChange={({ target }) => setName(target.value)}
      />
      <TextArea
        aria-label="Description"
        rows={2}
        placeholder={texts.description}
        value={description}
        onChange={({ target }) => setDescription(target.value)}
      />
      <TextField
        aria-label="Role"
        placeholder={texts.role}
        value={role}
        onChange={({ target }) => setRole(target.value)}
      />
      {error && <Notice type="error">{error}</Notice>}
      <div className="docx-card-actions">
        <Button variant="ghost" size="small" disabled={isSubmitting} onClick={onClose}>
          Cancel
        </Button>
        <Button
          variant="filled"
          size="small"
          disabled={isSubmitting || !name.trim()}
          onClick={submit}
        >
          {isSubmitting ? "Adding…" : "Add object"}
        </Button>
      </div>
    </aside>
  );
}
