/*
 * Shows the docked panel: a line of text without an editor, nothing without a target or flags, a
 * notice when a model is missing, and else the working panel. There useAssist takes the target and
 * the choices, and what it returns feeds the controls, the answer and the footer. The choices are
 * held outside the part that has the key, the assist inside it, so a new opening mounts the assist
 * afresh but not the choices.
 */
import "./AiHelperDockPanel.css";
import { Sparkles } from "lucide-react";
import type { EditorView } from "prosemirror-view";
import { type ReactNode, type RefObject, useRef } from "react";
import type { PluginPanelProps } from "../../../editor/widget/plugins/EditorPlugin";
import { useFeatureFlags } from "../../../services/session/useFeatureFlags";
import { Button } from "../../../ui/Button";
import { Notice } from "../../../ui/Notice";
import { PanelHeader } from "../../../ui/PanelHeader";
import { useDismiss } from "../../../ui/useDismiss";
import { type AiHelperState, closeAiHelper } from "../aiHelperState";
import type { AiAssistTarget } from "../text/assistTarget";
import { AssistAnswer } from "./AssistAnswer";
import { AssistControls } from "./AssistControls";
import { AssistFooter } from "./AssistFooter";
import { useAcceptKey } from "./useAcceptKey";
import { getMode, useAssist } from "./useAssist";
import { useAssistChoices } from "./useAssistChoices";

/**
 * Looked up by what getMode gives for the chosen action, so a new mode needs a label here.
 */
const MODE_LABELS = {
  explain: "Explanation",
  continue: "Continuations",
  rewrite: "Suggestion",
};

type DockPanelProps = PluginPanelProps<AiHelperState | undefined>;

/** Where the author says what is to be done with a passage, and takes or leaves what comes of it. */
export function AiHelperDockPanel(props: DockPanelProps) {
  const { editorView, pluginState, renderedDomContext } = props;
  // Both hooks stand before the early returns, since React needs the same hooks in each render.
  const chosen = useAssistChoices();
  const flags = useFeatureFlags();
  if (!editorView) return <p className="ai-panel__absent">Editor not ready.</p>;
  if (!pluginState?.panelTarget || !flags) return null;
  // This comes before OpenPanel is mounted, so useAssist does not run, and nothing is asked, while
  // a model is missing.
  if (flags.missingModel) {
    return <LackingPanel view={editorView} lack={flags.missingModel} />;
  }
  return (
    // Another opening is about another passage: what came of the last one would not fit.
    <OpenPanel
      key={pluginState.openings}
      view={editorView}
      panelTarget={pluginState.panelTarget}
      autoRun={pluginState.panelAutoRun}
      takesFocus={pluginState.panelTakesFocus}
      pages={renderedDomContext?.pagesContainer}
      chosen={chosen}
      server={flags.modelServer}
    />
  );
}

interface OpenPanelProps {
  view: EditorView;
  panelTarget: AiAssistTarget;
  autoRun: boolean;
  takesFocus: boolean;
  /**
   * Undefined when the panel is given no renderedDomContext.
   */
  pages: HTMLElement | undefined;
  chosen: ReturnType<typeof useAssistChoices>;
  /** Where the passage goes. */
  server: string | undefined;
}

function OpenPanel({ view, panelTarget, autoRun, takesFocus, pages, ...props }: OpenPanelProps) {
  const { chosen, server } = props;
  const { choices } = chosen;
  const panel = useRef<HTMLElement>(null);
  const assist = useAssist({ view, panelTarget, autoRun, choices });
  // The text of the target counts only if hasTarget is true. Otherwise the controls get null and
  // show a field for the author's own text.
  const { phase, question, acceptText, hasTarget, target } = assist;
  // Outside the result phase, or with no text to accept, accept is undefined and the key has
  // nothing to carry out.
  useAcceptKey({
    question,
    accept: phase === "result" && acceptText ? () => assist.accept() : undefined,
    panel,
    view,
    pages,
  });
  // Closing the frame and the footer's Dismiss both go through assist.dismiss. A free text of
  // spaces alone does not count as something to work on. The footer asks for the focus only if
  // there is a target, because without one the text field takes it, and the two would compete.
  return (
    <PanelFrame ref={panel} mode={MODE_LABELS[getMode(choices.action)]} onClose={assist.dismiss}>
      <div className="ai-panel__body">
        <AssistControls
          {...chosen}
          targetText={hasTarget ? target.text : null}
          onGenerate={assist.generate}
        />
        {server && (
          <small className="ai-panel__server">
            The passage and the text around it go to <b>{server}</b>.
          </small>
        )}
        <AssistAnswer assist={assist} />
      </div>
      <AssistFooter
        assist={assist}
        canGenerate={hasTarget || choices.freeText.trim() !== ""}
        takesFocus={takesFocus && hasTarget}
      />
    </PanelFrame>
  );
}

interface LackingPanelProps {
  view: EditorView;
  /** A sentence that says what the helper needs. */
  lack: string;
}

function LackingPanel({ view, lack }: LackingPanelProps) {
  const panel = useRef<HTMLElement>(null);
  // No assist exists here that could be dismissed, so the state is closed directly.
  const close = () => closeAiHelper(view);
  return (
    <PanelFrame ref={panel} onClose={close}>
      <Notice type="info">{lack}</Notice>
      <footer>
        <Button autoFocus variant="ghost" onClick={close}>
          Dismiss
        </Button>
      </footer>
    </PanelFrame>
  );
}

interface PanelFrameProps {
  ref: RefObject<HTMLElement | null>;
  /** What comes of the chosen action. */
  mode?: string;
  onClose: () => void;
  children: ReactNode;
}

/**
 * The callers make the ref, because OpenPanel needs the same element for useAcceptKey as
 * useDismiss needs here to know what lies inside.
 */
function PanelFrame({ ref, mode, onClose, children }: PanelFrameProps) {
  // The frame is mounted only while the panel shows, so isOpen can be constant.
  useDismiss({ isOpen: true, onClose, inside: [ref], closesOnPress: false });
  return (
    <section ref={ref} role="dialog" className="ai-panel" aria-label="AI Writing Helper">
      <PanelHeader
        icon={<Sparkles size={16} />}
        title="AI Writing Helper"
        closeLabel="Close"
        onClose={onClose}
      >
        {mode && <span>{mode}</span>}
      </PanelHeader>
      {children}
    </section>
  );
}
