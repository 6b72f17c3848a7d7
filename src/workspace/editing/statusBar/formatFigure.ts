import { formatFileSize } from "../../../screens/newBook/manuscriptFile";

export const fmtNum = (value: number | null) => value?.toLocaleString() ?? "—";

export const fmtFileSize = (bytes: number) => (bytes > 0 ? formatFileSize(bytes) : "—");
