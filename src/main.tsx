import "./ui/theme.css";
import "./ui/theme.css";
import { createRoot } from "react-dom/client";
import { WritingPage } from "./workspace/WritingPage";

const root = document.getElementById("root");
if (root) createRoot(root).render(<WritingPage />);
