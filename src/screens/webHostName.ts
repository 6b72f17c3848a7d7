import { settings } from "../model/settings";

/** Where the service's web application is; without a host of its own it is on this computer. */
export const webHostName = () => new URL(settings.vantorelWebProdUrl, "http://localhost").hostname;
