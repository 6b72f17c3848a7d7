/*
 * Pins down the category of a label, above all where several patterns would fit and their order
 * decides.
 */
import { expect, test } from "vitest";
import { classifyRelationship, type RelationshipCategory } from "./relationships";

// "loves" stays neutral because whole words count; "partner in crime; enemy" is romantic since
// that pattern is tried before the negative one.
test.each<[RelationshipCategory, string[]]>([
  ["neutral", ["", "friends", "loves", "working with", "former employer"]],
  ["influence", ["Seeks approval from", "leads the Watch"]],
  ["positive", ["best friend", "approval"]],
  ["romantic", ["business partner", "partner in crime; enemy"]],
  ["negative", ["killed her father", "kill-joy"]],
  ["organizational", ["founder", "headmaster", "leader of", "works at"]],
])("%s: %j", (category, labels) => {
  expect(labels.map(classifyRelationship)).toEqual(labels.map(() => category));
});
