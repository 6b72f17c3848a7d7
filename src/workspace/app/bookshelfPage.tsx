/*
 * Renders the web bookshelf into the page's `root` element, if there is one.
 */
import "../../ui/theme.css";
import { createRoot } from "react-dom/client";
import { WebBookshelf } from "./WebBookshelf";

const root = document.getElementById("root");
if (root) createRoot(root).render(<WebBookshelf />);
