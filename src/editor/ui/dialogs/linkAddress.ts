const WITHOUT_HOST = /^(mailto|tel):/i;
const FTP = /^ftp:\/\//i;
const WEB = /^https?:\/\//i;
/** Some browsers take it for a part of the name. */
const BLANK_IN_HOST = /^https?:\/\/[^/?#]*\s/i;

/** Whether a link can lead there. */
export function isValidUrl(url: string | undefined): boolean {
  const address = url?.trim();
  if (!address) return false;
  if (WITHOUT_HOST.test(address)) return address.length > 7; // the shortest telephone number has four digits
  if (FTP.test(address)) return address.length > 6;
  const complete = normalizeUrl(address);
  return URL.canParse(complete) && !BLANK_IN_HOST.test(complete);
}

/** The address as it is written into the document: one that names no scheme leads to the web. */
export function normalizeUrl(url: string | undefined): string {
  const address = url?.trim();
  if (!address) return "";
  const isComplete = [WITHOUT_HOST, FTP, WEB].some((scheme) => scheme.test(address));
  return isComplete ? address : `https://${address}`;
}
