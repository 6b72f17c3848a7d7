/*
 * Draws a spinner and a fixed text, without props or state.
 */
import "./DefaultLoadingIndicator.css";

export const DefaultLoadingIndicator = () => (
  <div className="docx-loading">
    <div className="docx-loading__spinner" />
    Loading document...
  </div>
);
