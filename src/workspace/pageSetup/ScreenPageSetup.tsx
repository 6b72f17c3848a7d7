import { type ScreenDialogProps, useOpenBookState } from "../editing/screenParts";
import { handleApplyPageSetup } from "./handleApplyPageSetup";
import { PageSetupModal } from "./PageSetupModal";
import { useDocxPageSize } from "./useDocxPageSize";

export function ScreenPageSetup({ openBook, onClose }: ScreenDialogProps) {
  const page = useDocxPageSize(useOpenBookState(openBook).latestDocx);
  if (!page) return null;
  return (
    <PageSetupModal
      current={page}
      onClose={onClose}
      onApply={(geometry) => handleApplyPageSetup(openBook, geometry)}
    />
  );
}
