import { Listeners } from "../../model/Listeners";
import type { AnalysisOptions } from "../../services/records/analysisOptions";

const listeners = new Listeners<AnalysisOptions>();

/** Lets the editor show what the analysis has found, of which these `options` were asked for. */
export const showAnalysisResults = (options: AnalysisOptions) => listeners.tell(options);

/** For who shows it. Gives back the function that ends this. */
export const onShowAnalysisResults = listeners.add;
