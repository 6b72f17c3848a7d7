/*
 * Ties the version dialog to the open book. The spread passes wrapped callbacks: closing has to go
 * through `restoredText`, which first reopens a restored text.
 */
import type { ScreenDialogProps } from "../editing/screenParts";
import { useRestoredText } from "./useRestoredText";
import { VersionHistoryModal } from "./VersionHistoryModal";

export function ScreenVersions(props: ScreenDialogProps) {
  const { openBook, session } = props;
  const restoredText = useRestoredText(props);
  return (
    <VersionHistoryModal
      bookId={openBook.getSnapshot().book.id}
      token={session.token}
      userEmail={session.userEmail}
      {...restoredText}
    />
  );
}
