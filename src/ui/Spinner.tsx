import "./Spinner.css";
import { LoaderCircle } from "lucide-react";

/** Stands before the words that say what is being waited for. */
export const Spinner = () => <LoaderCircle size={16} className="ui-spinner" aria-hidden="true" />;
