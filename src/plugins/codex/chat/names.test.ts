/*
 * Holds the two ways of finding names in a chat against the same texts: links want whole words as
 * they are written, while the ripple takes any letter case and parts of words.
 */
import { expect, test } from "vitest";
import type { CodexEntry } from "../entries/CodexEntry";
import { computeRipple } from "./computeRipple";
import { splitAtNames } from "./entityLinks";

const ENTRIES = ["Ann", "Ann Lee", "O'Hara", "José", "Will"].map(
  (name): CodexEntry => ({ id: name, name, type: "Character", detail: {}, analysisEntityId: name }),
);

// "Annex" and "will" ripple to Ann and Will but link to nobody. In "Ann Lee" the longer name gets
// the link, while the ripple finds both.
test.each([
  ["Ann Lee met Ann.", "Ann Lee, Ann", "Ann, Ann Lee"],
  ["The Annex will do.", "", "Ann, Will"],
  ["O’Hara and José, not Joséa", "O'Hara, José", "O'Hara, José"],
])("“%s” links %s and ripples to %s", (content, links, ripple) => {
  const pieces = splitAtNames(content, ENTRIES);
  // Joined again, the pieces must give the message back without a letter lost or doubled.
  expect(pieces.map(({ text }) => text).join("")).toBe(content);
  expect(pieces.flatMap(({ entry }) => entry?.name ?? []).join(", ")).toBe(links);
  const messages = [{ id: "m", role: "user" as const, content, timestamp: 0 }];
  const thread = { id: "t", name: "", createdAt: 0, updatedAt: 0, messages };
  const { all } = computeRipple(thread, ENTRIES);
  expect(all.map(({ name }) => name).join(", ")).toBe(ripple);
});
