import { type ChangeEvent, useCallback, useContext, useRef } from "react";
import { ErrorContext } from "../errors/ErrorProvider";
import type { OpenDocument } from "../OpenDocument";
import { insertImageFile } from "./insertImageFile";

/** Lets the author choose a picture from the disk. `input` has to be on the page. */
export function useImageChooser(openDocument: OpenDocument) {
  const notices = useContext(ErrorContext);
  const input = useRef<HTMLInputElement>(null);
  const choose = useCallback(() => input.current?.click(), []);
  const handleChange = ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0];
    if (file) insertImageFile(openDocument, file, (message) => notices?.showWarning(message));
    target.value = ""; // so that the same file can be chosen again
  };
  return {
    choose,
    input: <input ref={input} type="file" accept="image/*" hidden onChange={handleChange} />,
  };
}
