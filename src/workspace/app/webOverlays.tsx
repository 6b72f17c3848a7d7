import { BusyOverlay } from "../../screens/BusyOverlay";

// What a plain browser shows on its ways between the web bookshelf and a book.

export const PreparingOverlay = () => (
  <BusyOverlay message="Opening book from Vantorel…" subtext="Preparing your manuscript…" />
);

export const OpeningOverlay = () => (
  <BusyOverlay message="Opening book from Vantorel…" subtext="Takes a few seconds…" />
);

export const ReturningOverlay = () => (
  <BusyOverlay message="Returning to Vantorel Bookshelf…" subtext="Takes a few seconds…" />
);
