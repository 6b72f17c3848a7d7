/*
 * Joins a toolbar button with the floating window that it opens and closes. Two separate facts
 * steer what is shown: whether the feature is on, which the parent owns, and whether a session is
 * active, which comes from the shared session state. The window can be opened while the feature is
 * off; it then holds a hint instead of the panel, and the switch in its header can turn the
 * feature on.
 */
import "./WritingIntelligenceDropdown.css";
import { useState } from "react";
import type { UserEmail } from "../../../services/records/userProfile";
import { FloatingWindow } from "../../../ui/FloatingWindow";
import { Switch } from "../../../ui/Switch";
import { Tooltip } from "../../../ui/Tooltip";
import { ToolbarButton } from "../../../ui/toolbar/ToolbarButton";
import { useWritingIntelligenceState } from "../session/writingSession";
import { PsychologyIcon } from "./PsychologyIcon";
import { WritingIntelligencePanel } from "./WritingIntelligencePanel";

interface WritingIntelligenceDropdownProps {
  /**
   * Passed on to the panel with `userEmail`, for loading the profile; not used here otherwise.
   */
  token: string | null;
  userEmail?: UserEmail;
  writingIntelligenceEnabled: boolean;
  onToggle: () => void;
}

/** The button in the toolbar, and the window that it opens and closes. */
export function WritingIntelligenceDropdown(props: WritingIntelligenceDropdownProps) {
  const { token, userEmail, writingIntelligenceEnabled: isOn, onToggle } = props;
  const { isActive, currentWpm } = useWritingIntelligenceState();
  // Closing unmounts the panel, which also ends its reloading of the profile; when opened again it
  // starts at its first tab.
  const [isOpen, setOpen] = useState(false);
  const isRunning = isOn && isActive;
  // The title ends in " — 42 wpm" during a session, in " (off)" when switched off, and is the
  // plain name when on without a session.
  const speed = isRunning ? ` — ${currentWpm} wpm` : "";
  return (
    <>
      <ToolbarButton
        title={`Writing Intelligence${isOn ? speed : " (off)"}`}
        ariaLabel="Toggle Writing Intelligence panel"
        expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      >
        <PsychologyIcon />
        {isRunning && !isOpen && <i className="ui-tool__dot ui-tool__dot--running" />}
      </ToolbarButton>
      {isOpen && (
        <FloatingWindow
          className="ui-window--lists"
          icon={<PsychologyIcon size={18} />}
          title={<span className="ui-caps">Writing Intelligence</span>}
          headerActions={
            <Tooltip content={`Turn ${isOn ? "off" : "on"} Writing Intelligence`}>
              <Switch aria-label="Writing Intelligence" checked={isOn} onChange={onToggle} />
            </Tooltip>
          }
          closeLabel="Close Writing Intelligence panel"
          onClose={() => setOpen(false)}
        >
          {isOn ? (
            <WritingIntelligencePanel token={token} userEmail={userEmail} />
          ) : (
            <SwitchedOff />
          )}
        </FloatingWindow>
      )}
    </>
  );
}

/**
 * Takes the panel's place, so no profile is loaded from here while the feature is off.
 */
const SwitchedOff = () => (
  <div className="writing-off">
    <PsychologyIcon size={28} />
    <p>
      Writing Intelligence is off.
      <br />
      Turn it on to track typing speed, pauses, and writing patterns.
    </p>
  </div>
);
