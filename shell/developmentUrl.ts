import { app } from "electron";

/** While the page is being developed, the address that serves it in place of the built one. */
export const developmentUrl = app.isPackaged ? undefined : process.env.QUILLET_PAGE_URL;
