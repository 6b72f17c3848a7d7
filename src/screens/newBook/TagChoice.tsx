/*
 * Offers a fixed set of tags as buttons that switch on and off. A click sends the complete new
 * list to onChange, and the buttons change once the parent passes it back.
 */
import { Button } from "../../ui/Button";

const TAG_OPTIONS = [
  "Milestone",
  "Work in Progress",
  "Submitted",
  "Feedback Received",
  "Archived",
  "Beta Reader",
  "Professional Edit",
] as const;

interface TagChoiceProps {
  /** In the order in which they were chosen. */
  chosen: readonly string[];
  onChange: (chosen: string[]) => void;
}

export const TagChoice = ({ chosen, onChange }: TagChoiceProps) => (
  <fieldset className="new-book__tags">
    <legend>
      Tags <span>(optional)</span>
    </legend>
    {TAG_OPTIONS.map((tag) => {
      const isChosen = chosen.includes(tag);
      // A new array either way, as chosen belongs to the parent. With Submitted and Archived
      // chosen, switching Submitted off and on again puts it after Archived.
      const toggled = isChosen ? chosen.filter((other) => other !== tag) : [...chosen, tag];
      return (
        <Button
          key={tag}
          size="small"
          variant={isChosen ? "filled" : "framed"}
          aria-pressed={isChosen}
          onClick={() => onChange(toggled)}
        >
          {tag}
        </Button>
      );
    })}
  </fieldset>
);
