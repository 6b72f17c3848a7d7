/*
 * Checks the direction of linear gradients, the rounding of stops and the refusal of unreadable
 * ones.
 */
import { expect, test } from "vitest";
import { buildSVGGradientDef } from "./shapeDrawing";

const gradientStops = '[{"position":33333,"color":"#FF0000"}]';

// At 45 degrees the sine and cosine are about 0.71, so the ends lie 35 points from the middle: 15%
// and 85%.
test.each([
  [0, { x1: "50%", y1: "100%", x2: "50%", y2: "0%" }],
  [45, { x1: "15%", y1: "85%", x2: "85%", y2: "15%" }],
  [90, { x1: "0%", y1: "50%", x2: "100%", y2: "50%" }],
])("a gradient of %d degrees", (gradientAngle, line) => {
  expect(
    buildSVGGradientDef("g", { gradientType: "linear", gradientAngle, gradientStops }),
  ).toEqual([
    "linearGradient",
    { id: "g", ...line },
    ["stop", { offset: "33%", "stop-color": "#FF0000" }],
  ]);
});

// The first text fails to parse; the other two are valid JSON but no lists.
test.each(["no JSON", "5", "null"])("stops that read %s give no gradient", (stops) => {
  expect(
    buildSVGGradientDef("g", { gradientType: null, gradientAngle: null, gradientStops: stops }),
  ).toBeNull();
});
