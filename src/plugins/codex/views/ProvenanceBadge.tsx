import type { ReactNode } from "react";
import type { CodexProvenance } from "../../../services/records/codex";

interface ProvenanceBadgeProps {
  provenance: CodexProvenance;
  /** In place of the provenance itself. */
  children?: ReactNode;
}

/** Says who has written something. */
export const ProvenanceBadge = ({ provenance, children }: ProvenanceBadgeProps) => (
  <span className="codex-badge" data-provenance={provenance}>
    {children ?? provenance}
  </span>
);
