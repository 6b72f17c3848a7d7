import type { ComponentType } from "react";
import { ScreenFeedback } from "../../feedback/ScreenFeedback";
import { ScreenGoals } from "../../goals/ScreenGoals";
import { ScreenPageSetup } from "../../pageSetup/ScreenPageSetup";
import { ScreenVersions } from "../../versions/ScreenVersions";
import type { ScreenDialogName, ScreenDialogProps, ScreenPartProps } from "../screenParts";
import { ScreenPreferences } from "./ScreenPreferences";

/** Each lives in the folder of its feature. */
const DIALOGS: Record<ScreenDialogName, ComponentType<ScreenDialogProps>> = {
  preferences: ScreenPreferences,
  pageSetup: ScreenPageSetup,
  versions: ScreenVersions,
  goals: ScreenGoals,
  feedback: ScreenFeedback,
};

interface ScreenDialogsProps extends ScreenPartProps {
  /** The newest last: it lies on the others. */
  open: readonly ScreenDialogName[];
  onClose: (name: ScreenDialogName) => void;
}

export const ScreenDialogs = ({ open, onClose, ...parts }: ScreenDialogsProps) =>
  open.map((name) => {
    const Dialog = DIALOGS[name];
    // What was begun for one book is not for the next.
    const key = `${name} ${parts.openBook.key}`;
    return <Dialog key={key} {...parts} onClose={() => onClose(name)} />;
  });
