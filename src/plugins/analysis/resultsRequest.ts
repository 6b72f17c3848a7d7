import { Listeners } from "../../model/Listeners";

const listeners = new Listeners();

/** Lets the editor show what the analysis has found. */
export const showAnalysisResults = () => listeners.tell();

/** For who shows it. Gives back the function that ends this. */
export const onShowAnalysisResults = listeners.add;
