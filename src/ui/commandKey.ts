const isMac = /Mac|iP(hone|[oa]d)/.test(navigator.platform);

/** What an event calls the key that goes with commands. On a Mac, Control has other uses. */
export const COMMAND_KEY = isMac ? "metaKey" : "ctrlKey";

/** There, a press with Control is a right click. */
export const isRightClick = ({ button, ctrlKey }: Pick<MouseEvent, "button" | "ctrlKey">) =>
  button === 2 || (isMac && ctrlKey);
