import { Button, type ButtonProps } from "./Button";
import { Tooltip } from "./Tooltip";

interface IconButtonProps extends ButtonProps {
  /** What it does: its name, and what its tooltip says. */
  label: string;
}

/** A button that holds one icon and nothing else. */
export const IconButton = ({ label, ...rest }: IconButtonProps) => (
  <Tooltip content={label}>
    <Button variant="ghost" size="icon-sm" aria-label={label} {...rest} />
  </Tooltip>
);
