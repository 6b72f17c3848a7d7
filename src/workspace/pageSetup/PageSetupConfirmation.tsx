/*
 * Asks for a last yes before a page setup is applied, and sums up what was chosen. It changes
 * nothing itself: Cancel and closing go to onCancel, Confirm and submitting the dialog to
 * onConfirm, and the caller has to take it off the screen.
 */
import { Button } from "../../ui/Button";
import { Dialog } from "../../ui/Dialog";
import { formatTwips } from "./formatPageSize";
import type { PageGeometry } from "./manuscriptPages";

interface PageSetupConfirmationProps {
  geometry: PageGeometry;
  /**
   * Text that is already formatted; null leaves the value beside "Dimensions" blank.
   */
  dimensions: string | null;
  onCancel: () => void;
  onConfirm: () => void;
}

/** Lies on the page setup. */
export function PageSetupConfirmation(props: PageSetupConfirmationProps) {
  const { geometry, dimensions, onCancel, onConfirm } = props;
  const { preset, orientation, margins } = geometry;
  // Taken out by name, so the summary reads top / right / bottom / left whatever order the
  // object's keys have.
  const { top, right, bottom, left } = margins;
  return (
    <Dialog
      title="Apply page setup?"
      closeLabel={null}
      onClose={onCancel}
      onSubmit={onConfirm}
      actions={
        <>
          <Button variant="ghost" onClick={onCancel}>
            Cancel
          </Button>
          <Button variant="filled" onClick={onConfirm}>
            Confirm
          </Button>
        </>
      }
    >
      <p className="page-setup__hint">
        This rewrites the actual page size and margins of this manuscript (not your account
        settings) and re-flows the editor.
      </p>
      <dl className="page-setup__summary">
        <dt>Page size</dt>
        <dd className="page-setup__words">
          {preset.label} · {orientation}
        </dd>
        <dt>Dimensions</dt>
        <dd>{dimensions}</dd>
        <dt>Margins</dt>
        <dd>{[top, right, bottom, left].map(formatTwips).join(" / ")}</dd>
      </dl>
    </Dialog>
  );
}
