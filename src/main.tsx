/*
 * Calls `allowLargeBlobs` before the app is rendered into the element `root`.
 */
import "./ui/theme.css";
import { createRoot } from "react-dom/client";
import { allowLargeBlobs } from "./services/allowLargeBlobs";
import { Root } from "./workspace/app/Root";

allowLargeBlobs();
const root = document.getElementById("root");
if (root) createRoot(root).render(<Root />);
