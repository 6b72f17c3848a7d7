import { type EditorState, PluginKey, type StateField, type Transaction } from "prosemirror-state";
import type { Mapping } from "prosemirror-transform";
import type { EditorView } from "prosemirror-view";
import type { TextRange } from "../overlays/text/textChange";
import type { AiAssistTarget } from "./text/assistTarget";

export interface AiHelperState {
  selectionEmpty: boolean;
  /** The selection; the caret's place is not followed. */
  selFrom: number;
  selTo: number;
  panelOpen: boolean;
  /** The panel asks the service at once. */
  panelAutoRun: boolean;
  /** A key has opened the panel, and the next ones are for it. */
  panelTakesFocus: boolean;
  /** What the panel is open for. It moves with the text. */
  panelTarget: AiAssistTarget | null;
  /** Counts how often the panel was opened: another time is about another passage. */
  openings: number;
  /** The paragraph for which help is offered. */
  indicator: TextRange | null;
}

type AiHelperMeta =
  | { type: "open"; target: AiAssistTarget; autoRun: boolean; takesFocus: boolean }
  | { type: "close" }
  | { type: "indicator"; range: TextRange };

export const aiHelperPluginKey = new PluginKey<AiHelperState>("ai-helper");

const INITIAL_STATE: AiHelperState = {
  selectionEmpty: true,
  selFrom: 0,
  selTo: 0,
  panelOpen: false,
  panelAutoRun: false,
  panelTakesFocus: false,
  panelTarget: null,
  openings: 0,
  indicator: null,
};

export const aiHelperStateField: StateField<AiHelperState> = {
  init: () => INITIAL_STATE,
  apply: applyTransaction,
};

// Runs on every key press, and then mostly gives back the same state.
function applyTransaction(tr: Transaction, state: AiHelperState): AiHelperState {
  const meta: AiHelperMeta | undefined = tr.getMeta(aiHelperPluginKey);
  switch (meta?.type) {
    case "open":
      return {
        ...state,
        panelOpen: true,
        panelAutoRun: meta.autoRun,
        panelTakesFocus: meta.takesFocus,
        panelTarget: meta.target,
        openings: state.openings + 1,
        indicator: null,
      };
    case "close":
      return {
        ...state,
        panelOpen: false,
        panelAutoRun: false,
        panelTarget: null,
        indicator: null,
      };
    case "indicator":
      return { ...state, indicator: meta.range };
    case undefined:
      return followText(tr, followSelection(tr, state));
  }
}

function followSelection({ selection }: Transaction, state: AiHelperState): AiHelperState {
  const { empty, from, to } = selection;
  const isSame = empty || (from === state.selFrom && to === state.selTo);
  if (empty === state.selectionEmpty && isSame) return state;
  return { ...state, selectionEmpty: empty, selFrom: from, selTo: to };
}

function followText({ docChanged, mapping }: Transaction, state: AiHelperState): AiHelperState {
  if (!docChanged) return state;
  const panelTarget = state.panelTarget && moveTarget(state.panelTarget, mapping);
  const isSame = panelTarget === state.panelTarget && state.indicator === null;
  return isSame ? state : { ...state, panelTarget, indicator: null };
}

/** What is written at its edges does not belong to it. */
function moveTarget(target: AiAssistTarget, mapping: Mapping): AiAssistTarget {
  const from = mapping.map(target.from, 1);
  const to = Math.max(from, mapping.map(target.to, -1));
  return from === target.from && to === target.to ? target : { ...target, from, to };
}

export const getAiHelperState = (state: EditorState): AiHelperState | undefined =>
  aiHelperPluginKey.getState(state);

/** Opens the panel for the target. With `autoRun` the panel asks the service at once. */
export const openAiHelper = (
  view: EditorView,
  target: AiAssistTarget,
  autoRun = false,
  takesFocus = false,
): void => send(view, { type: "open", target, autoRun, takesFocus });

export const closeAiHelper = (view: EditorView): void => send(view, { type: "close" });

/** Offers help for a paragraph. */
export const setAiHelperIndicator = (view: EditorView, range: TextRange): void =>
  send(view, { type: "indicator", range });

const send = (view: EditorView, meta: AiHelperMeta) =>
  view.dispatch(view.state.tr.setMeta(aiHelperPluginKey, meta));
