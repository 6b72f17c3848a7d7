import { formatFileSize } from "../../../screens/newBook/manuscriptFile";

// Made once: the figures are shown anew after every letter.
const numbers = new Intl.NumberFormat();

export const fmtNum = (value: number | null) => (value === null ? "—" : numbers.format(value));

export const fmtFileSize = (bytes: number) => (bytes > 0 ? formatFileSize(bytes) : "—");
