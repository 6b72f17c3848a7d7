/** An address that exists nowhere: the shell answers for it, whatever the window belongs to. */
export const PAGE_ORIGIN = "https://quillet.invalid";
export const PAGE_ADDRESS = `${PAGE_ORIGIN}/index.html`;

/** What the page may do unasked: reach the manuscript service on this machine, and use the clipboard. */
export const PAGE_PERMISSIONS = [
  "loopback-network",
  "local-network-access",
  "clipboard-read",
  "clipboard-sanitized-write",
];
