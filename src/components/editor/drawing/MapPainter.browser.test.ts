/*
 * Paints maps on real 2D contexts in a browser and checks what arrives there. Most tests go
 * through `createPainter`, which records texts and opacities instead of drawing them; the last one
 * compares pixels. Notes fade in by the clock, so time is faked and moved by hand before painting.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { buildGraph } from "../graph/buildGraph";
import type { MapLink, MapNote } from "../graph/mapNote";
import { readLinks, readNodes } from "../graph/readStory";
import { MapPainter } from "./MapPainter";
import type { NoteStory } from "./noteStory";

beforeEach(() => {
  // Only `performance` is faked, as the painter reads `performance.now()` to tell how far a note
  // has faded in.
  vi.useFakeTimers({ toFake: ["performance"] });
});
afterEach(() => {
  vi.useRealTimers();
});

interface Written {
  text: string;
  /** In pixels, around the middle of the text. */
  x: number;
  y: number;
  width: number;
  /** Whether it can be read without turning one's head upside down. */
  isUpright: boolean;
}

/** A painter whose context remembers what is written on it, and how opaque each shape is. */
function createPainter() {
  const context = document.createElement("canvas").getContext("2d")!;
  const written: Written[] = [];
  const opacities: number[] = [];
  // Applies the current transform to the anchor, which gives canvas pixels. The factor `a` shrinks
  // as a text is turned and is negative once it is upside down, so `width` holds only for level
  // text.
  context.fillText = (text, x, y) => {
    const { a, b, c, d, e, f } = context.getTransform();
    const width = context.measureText(text).width * a;
    written.push({ text, x: a * x + c * y + e, y: b * x + d * y + f, width, isUpright: a > 0 });
  };
  context.fill = () => opacities.push(context.globalAlpha);
  const painter = new MapPainter(context);
  // The default of 1000 ms outlasts the fade of 700 ms, so notes are fully there unless a test
  // asks for less.
  const paint = (zoom: number, afterMs = 1000) => {
    vi.advanceTimersByTime(afterMs);
    // The same two arrays are emptied and filled again, so a result must be read before the next
    // call; only `texts` is a copy.
    written.length = opacities.length = 0;
    context.setTransform(zoom, 0, 0, zoom, 0, 0);
    const reach = 1e6;
    // What rests would be painted on another canvas.
    const isMoving = true;
    // A moving view is painted straight onto this context only if the key of the resting picture
    // has changed since the last call. Otherwise resting notes go to the picture's own canvas and
    // aren't recorded.
    painter.paint({ zoom, left: -reach, top: -reach, right: reach, bottom: reach, isMoving });
    return { written, opacities, texts: written.map(({ text }) => text) };
  };
  return { painter, paint };
}

/** In rows of ten, as close as groups of notes lie. */
function createNotes(names: string[], links: [string, string, string?][]): [MapNote[], MapLink[]] {
  // The ends of the links are replaced by the very objects in the list of notes, because the
  // painter looks notes up by identity. The note at index 55 lies at x = 5 * 280 = 1400 and y = 5
  // * 155 = 775.
  const nodes = readNodes(names.map((name) => ({ id: name, name, type: "Item" })));
  const ends = readLinks(links.map(([source, target, label]) => ({ source, target, label })));
  const notes = new Map(
    buildGraph(nodes, ends).nodes.map((node, at) => [
      node.id,
      { ...node, x: (at % 10) * 280, y: Math.floor(at / 10) * 155, scale: 1 },
    ]),
  );
  return [
    [...notes.values()],
    ends.map((link) => ({
      ...link,
      source: notes.get(link.source)!,
      target: notes.get(link.target)!,
    })),
  ];
}

test("on a dense map names don't cover one another, and the hovered note has all of its partners", () => {
  const names = Array.from({ length: 120 }, (_, at) => `Note ${at}`);
  const { painter, paint } = createPainter();
  painter.show(
    ...createNotes(names, [...names.map((name) => [names[55]!, name] as [string, string])]),
  );
  // At this zoom neighbours are about 39 pixels apart across and 22 down, and every name is below
  // the size that needs a tag.
  const { written } = paint(0.14);
  // Compares each pair once. Names 40 and 50 pixels wide collide when their middles are less than
  // 45 apart across and less than 12 down.
  const covered = written.filter((a, index) =>
    written
      .slice(index + 1)
      .some((b) => Math.abs(a.x - b.x) < (a.width + b.width) / 2 && Math.abs(a.y - b.y) < 12),
  );
  // Without this, a painter that writes no names at all would pass.
  expect(written.length).toBeGreaterThan(20);
  expect(covered).toEqual([]);

  painter.show(
    ...createNotes(names, [
      ["Note 7", "Note 31"],
      ...names.map((name) => ["Note 2", name] as [string, string]),
    ]),
  );
  // Note 31 is joined to Notes 7 and 2, and tags for these three are placed without regard to the
  // rest.
  painter.hoveredId = "Note 31";
  expect(paint(0.14).texts).toEqual(expect.arrayContaining(["Note 31", "Note 7", "Note 2"]));
});

test("only new notes fade in", () => {
  const { painter, paint } = createPainter();
  painter.show(...createNotes(["Bell", "Fork"], [["Bell", "Fork"]]));
  paint(1);
  painter.show(
    ...createNotes(
      ["Bell", "Fork", "Key"],
      [
        ["Bell", "Fork"],
        ["Bell", "Key"],
      ],
    ),
  );
  // After 100 of 700 ms the new note has an opacity of 1 - (6/7)³, about 0.37. The other two keep
  // the time at which they first came.
  const { opacities } = paint(1, 100);
  expect(opacities.filter((opacity) => opacity < 1)).toHaveLength(1);
});

test("labels are upright and apart, one for links that lead to and fro", () => {
  const { painter, paint } = createPainter();
  painter.show(
    ...createNotes(
      ["Bell", "Fork", "Key"],
      [
        ["Key", "Bell", "opens"],
        ["Bell", "Key", "hides"],
        ["Fork", "Bell", "tunes"],
        ["Fork", "Bell", "silences"],
      ],
    ),
  );
  painter.hoveredId = "Bell";
  // Names of notes start with a capital, so the pattern leaves only the labels.
  const labels = paint(1).written.filter(({ text }) => /^[a-z]+$/.test(text));
  expect(labels.map(({ text, isUpright }) => [text, isUpright])).toEqual([
    ["hides", true],
    ["tunes", true],
    ["silences", true],
  ]);
  const [, tunes, silences] = labels;
  expect(Math.hypot(tunes!.x - silences!.x, tunes!.y - silences!.y)).toBeGreaterThan(18);
});

test("an opened note tells as much as it has room for", () => {
  const { painter, paint } = createPainter();
  const notes = createNotes(["Bell", "Fork"], [["Bell", "Fork"]]);
  const story: NoteStory = {
    name: "Bell",
    type: "Item",
    role: "Major",
    traits: ["cast at the lowest of all tides", "loud", "old", "cold", "cracked", "lost"],
    text: "It rings by itself. ".repeat(30),
    source: "description",
    significance: "Nobody knows who rings it. ".repeat(20),
    connectionCount: 6,
  };
  painter.show(...notes);
  painter.open = { id: "Bell", progress: 1, story };
  for (const scale of [0.65, 1.75]) {
    // The painter holds this same object, so the next paint sees the new scale without another
    // `show`.
    notes[0][0]!.scale = scale;
    const { written, texts } = paint(1);
    const footer = written.find(({ text }) => text === "6 CONNECTIONS  ·  HIGH")!;
    // The open note is painted last, so whatever follows its type belongs to it.
    const others = written.slice(texts.indexOf("ITEM")).filter((line) => line !== footer);
    expect(texts).toContain("cast at the lowes…");
    expect(texts).toContain("+2");
    expect(Math.max(...others.map(({ y }) => y))).toBeLessThan(footer.y - 20);
  }
});

test("a map that is panned and zoomed, and on which a note then moves, looks as if it were painted anew", () => {
  const names = Array.from({ length: 40 }, (_, at) => `Note ${at}`);
  const [notes, links] = createNotes(
    names,
    names.map((name) => ["Note 13", name]),
  );
  const createMap = () => {
    const context = document
      .createElement("canvas")
      .getContext("2d", { willReadFrequently: true })!;
    const painter = new MapPainter(context);
    painter.show(notes, links);
    vi.advanceTimersByTime(1000);
    const { width, height } = context.canvas;
    // The edges of the view are the corners of the canvas taken back through the transform: x =
    // -70 at zoom 0.6 puts the left edge at about 117.
    return (x: number, y: number, zoom: number, isMoving = false) => {
      context.resetTransform();
      context.clearRect(0, 0, width, height);
      context.setTransform(zoom, 0, 0, zoom, x, y);
      painter.paint({
        zoom,
        left: -x / zoom,
        top: -y / zoom,
        right: (width - x) / zoom,
        bottom: (height - y) / zoom,
        isMoving,
      });
      // On white: where there is next to nothing, colours say nothing.
      context.resetTransform();
      context.globalCompositeOperation = "destination-over";
      context.fillStyle = "white";
      context.fillRect(0, 0, width, height);
      // Left as it was, the next paint would put later shapes beneath earlier ones.
      context.globalCompositeOperation = "source-over";
      return context.getImageData(0, 0, width, height).data;
    };
  };
  // Counts colour channels, not pixels, and lets differences of up to 16 pass.
  const countChanges = (a: Uint8ClampedArray, b: Uint8ClampedArray) =>
    a.filter((value, at) => Math.abs(value - b[at]!) > 16).length;

  const paint = createMap();
  // The first paint goes straight to the canvas and the second makes a picture. On a canvas of 300
  // by 150 the third pans past its lower margin, so it is renewed. The last two reuse the lines,
  // enlarged 1.1 and 1.2 times, while notes are painted directly because their key includes the
  // zoom.
  for (const [x, y, zoom] of [
    [0, 0, 0.5],
    [0, 0, 0.5],
    [-30, -50, 0.5],
    [-30, -50, 0.55],
    [-70, -20, 0.6],
  ] as const) {
    paint(x, y, zoom, true);
  }
  expect(countChanges(paint(-70, -20, 0.6), createMap()(-70, -20, 0.6))).toBeLessThan(50);
  // The array stays the same, so only the coordinates in the key tell the painter that its picture
  // is out of date.
  notes[1]!.y += 60;
  expect(countChanges(paint(-70, -20, 0.6), createMap()(-70, -20, 0.6))).toBeLessThan(50);
});
