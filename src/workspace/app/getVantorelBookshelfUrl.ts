/*
 * Picks one of the two bookshelf addresses in `settings` by the host name of the current page.
 */
import { settings } from "../../model/settings";

/** Where a plain browser shows the author's books. */
export function getVantorelBookshelfUrl(): string {
  const { hostname } = window.location;
  const { productionDomain, productionProjects } = settings;
  // An empty domain is ruled out first, since every host name ends with "".
  const isInProduction =
    (productionDomain !== "" && hostname.endsWith(productionDomain)) ||
    productionProjects.some((project) => hostname.includes(project));
  return isInProduction ? settings.vantorelWebProdUrl : settings.vantorelWebDevUrl;
}
