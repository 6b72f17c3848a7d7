import "./Dialog.css";
import { X } from "lucide-react";
import { type ComponentProps, type KeyboardEvent, type ReactNode, useId, useRef } from "react";
import { createPortal } from "react-dom";
import { cn } from "./cn";
import { IconButton } from "./IconButton";
import { useDismiss } from "./useDismiss";
import { useModal } from "./useModal";

interface DialogProps extends Omit<ComponentProps<"div">, "title" | "onSubmit"> {
  title: ReactNode;
  /** Before the title, 20 px. */
  icon?: ReactNode;
  /** Buttons at the lower right, the next step last. */
  actions?: ReactNode;
  /** Asked by the cross, by Escape and by a press beside the dialog. Without it none of them acts. */
  onClose?: () => void;
  closesOnEscape?: boolean;
  closesOnPress?: boolean;
  /** The name of the cross; null for a dialog without one. */
  closeLabel?: string | null;
  /** Runs on Enter, but not on a button, which does what it says, nor where Enter begins a line. */
  onSubmit?: () => void;
}

/**
 * Takes the place of all else. For as long as it is rendered, nothing else on the page can be
 * pressed or take the focus, not even when it is told to.
 */
export function Dialog(props: DialogProps) {
  const { title, icon, actions, onClose, onSubmit, children, className, ...others } = props;
  const { closesOnEscape, closesOnPress = true, closeLabel = "Close", ...rest } = others;
  const titleId = useId();
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLDivElement>(null);
  useModal(layer, panel);
  const isPressedBeside = useRef(false);
  useDismiss({
    isOpen: true,
    onClose: () => onClose?.(),
    inside: [panel],
    closesOnEscape,
    closesOnPress: false,
  });

  const handleKeyDown = (event: KeyboardEvent<HTMLDivElement>) => {
    rest.onKeyDown?.(event);
    if (!onSubmit || !isSubmittingKey(event)) return;
    event.preventDefault();
    onSubmit();
  };
  return createPortal(
    // biome-ignore lint/a11y: Escape does the same from the keyboard.
    <div
      ref={layer}
      className="ui-scrim"
      // Both halves of the click: marking words in a field may end beside the dialog.
      onMouseDown={({ target }) => {
        isPressedBeside.current = target === layer.current;
      }}
      onClick={({ target }) => {
        if (closesOnPress && isPressedBeside.current && target === layer.current) onClose?.();
      }}
    >
      <div
        ref={panel}
        role="dialog"
        aria-modal="true"
        aria-labelledby={titleId}
        tabIndex={-1}
        {...rest}
        className={cn("ui-dialog", className)}
        onKeyDown={handleKeyDown}
      >
        <header>
          {icon}
          <h2 id={titleId}>{title}</h2>
          {onClose && closeLabel !== null && (
            <IconButton label={closeLabel} onClick={onClose}>
              <X size={16} />
            </IconButton>
          )}
        </header>
        <div className="ui-dialog__content">{children}</div>
        {actions && <footer>{actions}</footer>}
      </div>
    </div>,
    document.body,
  );
}

function isSubmittingKey(event: KeyboardEvent): boolean {
  const { key, shiftKey, repeat, target, nativeEvent } = event;
  // The key that opened the dialog may still be held down.
  if (key !== "Enter" || shiftKey || repeat || event.defaultPrevented || nativeEvent.isComposing)
    return false;
  return target instanceof Element && !target.closest("button, a, textarea");
}
