// How the author of a comment or change is shown.

const AVATAR_COLORS = [
  "#6DCCB1",
  "#79AAD9",
  "#EE789D",
  "#A987D1",
  "#E6A85F",
  "#F2CC8F",
  "#68B3A2",
  "#B07AA1",
  "#59A14F",
  "#FF9DA7",
  "#E15759",
  "#76B7B2",
];

/** The same name always has the same one. */
export function getAvatarColor(name: string): string | undefined {
  let hash = 0;
  for (let index = 0; index < name.length; index++) {
    hash = name.charCodeAt(index) + ((hash << 5) - hash);
  }
  return AVATAR_COLORS[Math.abs(hash) % AVATAR_COLORS.length];
}

export const getInitials = (name: string): string =>
  name
    .split(/\s+/)
    .map((part) => part.charAt(0))
    .join("")
    .toUpperCase()
    .slice(0, 2);

const DATE_FORMAT: Intl.DateTimeFormatOptions = {
  month: "short",
  day: "numeric",
  hour: "2-digit",
  minute: "2-digit",
};

/** Nothing for what is no date: some files say "0000-00-00T00:00:00Z" where they know none. */
export function formatDate(date: string | null | undefined): string {
  const time = new Date(date ?? "");
  return Number.isNaN(time.getTime()) ? "" : time.toLocaleString(undefined, DATE_FORMAT);
}
