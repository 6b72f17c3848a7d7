import { createEmptyDocx } from "../docx/save/createEmptyDocx";

/** The manuscript of a book that begins without a file. */
export const createBlankDocx = () => createEmptyDocx("Quillet");
