/*
 * Checks which notes and links buildGraph keeps, what it reports as orphaned, and how
 * nodeSizeScaleById sizes the result. The cases share one raw map, cast past its type since it
 * holds odd entries, and it goes through readNodes and readLinks before each build.
 */
import { expect, test } from "vitest";
import type { WorldMapData } from "../../../services/worldMapData";
import { buildGraph } from "./buildGraph";
import { nodeSizeScaleById } from "./nodeSizeScale";
import type { NodeType } from "./nodeTypes";
import { readLinks, readNodes } from "./readStory";

const map = {
  nodes: [
    { id: "ines", name: "Ines", type: "Character" },
    { id: "pell", name: "Pell", type: "character" },
    { id: "quay", name: "Quay", type: "Location" },
    { id: "ghost", name: "Ghost" },
    null,
  ],
  links: [
    { source: "ines", target: { id: "pell" }, label: "best friend" },
    { source: "quay", target: "pell", label: 7 },
    { source: "ghost", target: "ines" },
    { source: "gone", target: "ines" },
    "odd",
  ],
} as unknown as WorldMapData;

function show(hidden: NodeType[], links = map.links) {
  const graph = buildGraph(readNodes(map.nodes), readLinks(links), {
    isShown: ({ type }) => !hidden.includes(type),
    progressOf: () => 0.5,
  });
  // Each list becomes one string of ids, links as source-target, so the order counts too.
  return [graph.nodes, graph.links, graph.orphaned].map((list) =>
    list.map((item) => ("id" in item ? item.id : `${item.source}-${item.target}`)).join(" "),
  );
}

test("notes are on the map as long as one of their partners is", () => {
  expect(show([])).toEqual(["ines pell quay", "ines-pell quay-pell", ""]);
  // Both characters go, also the one typed in lower case, so quay loses its only partner and is
  // orphaned.
  expect(show(["Character"])).toEqual(["", "", "quay"]);
  expect(show(["Location"])).toEqual(["ines pell", "ines-pell", ""]);
  expect(show([], [])).toEqual(["", "", "ines pell quay"]);
});

test("a missing note tells its links in the whole book", () => {
  const { orphaned } = buildGraph(readNodes(map.nodes), readLinks(map.links), {
    isShown: ({ id }) => id === "ines",
    progressOf: () => 0,
  });
  // The 3 are the links with pell, ghost and gone: the count runs over all links read, even those
  // to an untyped or unknown note.
  expect(orphaned).toEqual([
    { id: "ines", name: "Ines", type: "Character", originalConnectionCount: 3 },
  ]);
});

test("notes grow with their links, and with their weight in the plot", () => {
  const graph = buildGraph(readNodes(map.nodes), readLinks(map.links));
  const details = { ines: { role: "Major" }, pell: { importanceScore: 1 } };
  const scales = (...args: [Parameters<typeof nodeSizeScaleById>[1], WorldMapData["details"]?]) =>
    [...nodeSizeScaleById(graph, args[0], args[1]).values()].map((scale) => +scale.toFixed(2));
  // Pell has two drawn links and the others one each; those to ghost and gone are not drawn and
  // add nothing to ines.
  expect(scales("connections")).toEqual([0.65, 1.75, 0.65]);
  expect(scales("importance")).toEqual(scales("connections"));
  expect(scales("importance", details)).toEqual([1.75, 0.65, 0.81]);
  expect(scales("uniform", details)).toEqual([]);
});
