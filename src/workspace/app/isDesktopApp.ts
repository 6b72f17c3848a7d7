/** Whether the page runs in the desktop shell, and not in a plain browser. */
export const isDesktopApp = () => window.DesktopBridge !== undefined;
