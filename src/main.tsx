import "./ui/theme.css";
import { createRoot } from "react-dom/client";
import { Root } from "./workspace/app/Root";

const root = document.getElementById("root");
if (root) createRoot(root).render(<Root />);
