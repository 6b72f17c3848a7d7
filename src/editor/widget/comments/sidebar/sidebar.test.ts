/*
 * Checks how authors and dates are shown and how cards are stacked, with plain numbers in place of
 * page elements.
 */
import { expect, test } from "vitest";
import { placeCards } from "./cardPlaces";
import { formatDate, getAvatarColor, getInitials } from "./people";

test.each([
  ["User", "U", "#B07AA1"],
  ["Jane Doe", "JD", "#6DCCB1"],
  ["Unknown", "U", "#EE789D"],
])("%s has initials and a colour that stay", (name, initials, color) => {
  expect([getInitials(name), getAvatarColor(name)]).toEqual([initials, color]);
});

test.each([null, "", "0000-00-00T00:00:00Z"])("the date %j is not shown", (date) =>
  expect(formatDate(date)).toBe(""),
);

test("cards stand at their words, or below what is there before them", () => {
  const targets = new Map([
    ["late", 500],
    ["near", 110],
    ["first", 100],
    ["top", 0],
  ]);
  // Each card is 80 high, so "first" ends at 180 and "near" moves from 110 to 188, past the gap of
  // 8.
  const heights = new Map([...targets.keys()].map((cardId) => [cardId, 80]));
  expect(Object.fromEntries(placeCards(targets, heights))).toEqual({
    top: 8,
    first: 100,
    near: 188,
    late: 500,
  });
  // "first" would end at 180 and needs 8 more, so it goes below the form: 180 + 200 + 8 = 388. The
  // later cards follow it, while "top" still fits above.
  const form = { offsetTop: 180, offsetHeight: 200 };
  expect(Object.fromEntries(placeCards(targets, heights, form))).toEqual({
    top: 8,
    first: 388,
    near: 476,
    late: 564,
  });
});
