/*
 * Turns the drawing markup of a run into an image: its size, place, wrapping and border, and the
 * data of the picture it refers to. A drawing is searched from its inline or anchored container
 * down fixed paths of full element names, looking into alternative content on the way. The
 * relationship found there leads through the target path to a media file. Where several forms
 * exist, the first of a type that browsers show wins. Missing parts travel as undefined through
 * the small readers and are dropped when the image is put together.
 */
import { anyFields, definedFields } from "../definedFields";
import type { MediaFile } from "../document";
import type {
  AxisPosition,
  DrawingOutline,
  DrawingPosition,
  DrawingSize,
  DrawingTransform,
  DrawingWrap,
  Image,
  WrapType,
} from "../drawing";
import { isShownByBrowsers } from "../shownPictures";
import { getMapCaseInsensitive } from "./getMapCaseInsensitive";
import { getMediaMimeType } from "./media";
import type { ReadingContext } from "./readingContext";
import { parsePoints } from "./readProperties";
import {
  findChild,
  findChildren,
  getAttribute,
  getChildElements,
  getTextContent,
  parseNumericAttribute,
  type XmlElement,
} from "./xml";

/** The picture of a `w:drawing`; undefined when that holds neither an inline nor an anchored object. */
export function parseImage(drawing: XmlElement, context: ReadingContext): Image | undefined {
  const container = findAnyOf(drawing, CONTAINERS);
  if (!container) return undefined;

  // Only an anchored object gets a position and a wrapping element of its own; an inline one keeps
  // just its distances to the text.
  const isAnchored = container.name === "wp:anchor";
  return definedFields<Image>({
    type: "image",
    ...findShownForm(findAll(container, [...PICTURE, "pic:blipFill", "a:blip"]), context),
    size: parseExtent(findByFullName(container, "wp:extent")),
    wrap: isAnchored
      ? parseAnchorWrap(container)
      : { type: "inline", ...parseDistances(container) },
    ...parseDocProps(findByFullName(container, "wp:docPr")),
    position: isAnchored ? parsePosition(container) : undefined,
    padding: parseEffectExtent(findByFullName(container, "wp:effectExtent")),
    transform: parseTransform(findInShape(container, "a:xfrm")),
    outline: parseOutline(findInShape(container, "a:ln")),
  });
}

/** Of the pictures in alternative content the first that a browser can show, else the first. */
export function parseAlternatives(element: XmlElement, context: ReadingContext): Image | undefined {
  // Goes through the choices and then through what each contains, in document order. This is the
  // reverse of the search inside a drawing, where the last alternative comes first.
  const images = getChildElements(element)
    .flatMap(getChildElements)
    .flatMap((form) => {
      // The empty list makes a picture that couldn't be read vanish from the candidates.
      if (form.localName === "pict") return parseOldPicture(form, context) ?? [];
      // The check is needed because a chart or a shape would otherwise give an image too, one with
      // an empty relationship, and that could be returned as the first.
      return isPicture(form) ? (parseImage(form, context) ?? []) : [];
    });
  return images.find(isShown) ?? images[0];
}

/**
 * A form whose type is unknown counts as not shown, as when its relationship doesn't exist.
 */
const isShown = ({ mimeType }: Partial<Image>) =>
  mimeType !== undefined && isShownByBrowsers(mimeType);

/** The picture of a `w:pict` when it stands in line with the text: of all else only the file knows. */
export function parseOldPicture(pict: XmlElement, context: ReadingContext): Image | undefined {
  // The size stands on the shape around the image data, so the shape is looked for by that child.
  const shape = getChildElements(pict).find((child) => findChild(child, "imagedata"));
  const style = getAttribute(shape, null, "style") ?? "";
  // The name must stand at the start or after a semicolon, so that "max-width:1in" isn't taken for
  // the width.
  const lengthOf = (name: string) =>
    parsePoints(new RegExp(`(?:^|;)\\s*${name}:\\s*([^;\\s]+)`).exec(style)?.[1]);
  const [width, height] = [lengthOf("width"), lengthOf("height")];
  // A width or height that is missing or zero also ends here, because without a size there is
  // nothing to lay out.
  if (!width || !height || style.includes("position:absolute")) return undefined;
  const rId = getAttribute(findChild(shape, "imagedata"), "r", "id") ?? "";
  return definedFields<Image>({
    type: "image",
    rId,
    size: { width: Math.round(width * EMU_PER_POINT), height: Math.round(height * EMU_PER_POINT) },
    wrap: { type: "inline" },
    alt: text(shape, "alt"),
    ...resolveImageData(rId, context),
  });
}

/**
 * English Metric Units, in which drawings are measured: 914400 to the inch, divided by 72 points.
 */
const EMU_PER_POINT = 12700;

/** Whether a `w:drawing` shows a picture, and not a chart, a shape or the like. */
export const isPicture = (drawing: XmlElement): boolean =>
  findAll(findAnyOf(drawing, CONTAINERS), PICTURE).length > 0;

const CONTAINERS = ["wp:inline", "wp:anchor"];
/**
 * The steps from a container down to a picture. Other paths are built by adding to this list, so
 * its order matters.
 */
const PICTURE = ["a:graphic", "a:graphicData", "pic:pic"];

/**
 * Gives undefined when a step is missing, which the readers of the transform and the border
 * accept.
 */
const findInShape = (container: XmlElement, name: string) =>
  findAll(container, [...PICTURE, "pic:spPr", name])[0];

/**
 * Begins with the one element and replaces the list at every step by the matching children of all
 * its members. Several branches are followed side by side, and once a step finds nothing the list
 * stays empty.
 */
const findAll = (element: XmlElement | undefined, path: readonly string[]) =>
  path.reduce<(XmlElement | undefined)[]>(
    (parents, name) =>
      parents.flatMap((parent) => childrenOf(parent).filter((child) => child.name === name)),
    [element],
  );

/** Unlike everywhere else the prefix counts: drawings mix elements of many kinds. */
const findByFullName = (parent: XmlElement | undefined, name: string) => findAnyOf(parent, [name]);

/**
 * The order of the children decides, not that of the names. Children within alternative content
 * count as if they stood directly in the parent.
 */
const findAnyOf = (parent: XmlElement | undefined, names: readonly string[]) =>
  childrenOf(parent).find((child) => names.includes(child.name));

/** Where something stands in several forms, the plainest, which is the last, comes first. */
const childrenOf = (parent: XmlElement | undefined): XmlElement[] =>
  getChildElements(parent).flatMap((child) =>
    child.localName === "AlternateContent"
      ? getChildElements(child).reverse().flatMap(getChildElements)
      : child,
  );

const integer = (element: XmlElement | undefined, name: string) =>
  parseNumericAttribute(element, null, name);
/**
 * An empty attribute is treated like a missing one, so an empty title doesn't end up in the image.
 */
const text = (element: XmlElement | undefined, name: string) =>
  getAttribute(element, null, name) || undefined;
/**
 * Gives true or undefined, not false, so that a flag that isn't set leaves no field behind.
 */
const flag = (element: XmlElement | undefined, name: string) =>
  getAttribute(element, null, name) === "1" || undefined;

const parseExtent = (extent: XmlElement | undefined): DrawingSize => ({
  width: integer(extent, "cx") ?? 0,
  height: integer(extent, "cy") ?? 0,
});

/**
 * A margin that is missing or unreadable counts as 0: a left margin of 3 alone gives 3, 0, 0, 0.
 */
function parseEffectExtent(extent: XmlElement | undefined): Image["padding"] {
  const padding = {
    left: integer(extent, "l") ?? 0,
    top: integer(extent, "t") ?? 0,
    right: integer(extent, "r") ?? 0,
    bottom: integer(extent, "b") ?? 0,
  };
  // Four zeros mean no padding at all; a negative margin is kept, being different from 0.
  return Object.values(padding).some((room) => room !== 0) ? padding : undefined;
}

const parseDocProps = (properties: XmlElement | undefined) => ({
  id: text(properties, "id"),
  alt: text(properties, "descr"),
  title: text(properties, "title"),
  decorative: flag(properties, "decorative"),
});

/**
 * Leaves out what isn't given instead of setting it to undefined. The anchor's wrapping depends on
 * this, because it lays one set of distances over another.
 */
const parseDistances = (element: XmlElement) =>
  definedFields({
    distT: integer(element, "distT"),
    distB: integer(element, "distB"),
    distL: integer(element, "distL"),
    distR: integer(element, "distR"),
  });

/**
 * The null marks an element that is known but names no wrapping, so the type is then decided by
 * the anchor.
 */
const WRAP_ELEMENTS = new Map<string, WrapType | null>([
  ["wp:wrapNone", null],
  ["wp:wrapSquare", "square"],
  ["wp:wrapTight", "tight"],
  ["wp:wrapThrough", "through"],
  ["wp:wrapTopAndBottom", "topAndBottom"],
]);

/**
 * A null from the table and a missing element both fall through to "behindDoc", which tells
 * "behind" from "inFront". The distances of the wrapping element are spread last and replace those
 * of the anchor one by one: with 5 above and 6 at the left on the anchor and 9 at the left on the
 * element, 5 and 9 remain.
 */
function parseAnchorWrap(anchor: XmlElement): DrawingWrap {
  const wrap = findAnyOf(anchor, [...WRAP_ELEMENTS.keys()]);
  return definedFields<DrawingWrap>({
    type:
      (wrap && WRAP_ELEMENTS.get(wrap.name)) ?? (flag(anchor, "behindDoc") ? "behind" : "inFront"),
    wrapText: text(wrap, "wrapText"),
    ...parseDistances(anchor),
    ...(wrap && parseDistances(wrap)),
  });
}

function parsePosition(anchor: XmlElement): DrawingPosition | undefined {
  const horizontal = findByFullName(anchor, "wp:positionH");
  const vertical = findByFullName(anchor, "wp:positionV");
  // With one axis given the other is filled in with its default origin; with neither there is no
  // position.
  if (!horizontal && !vertical) return undefined;
  return {
    horizontal: parseAxisPosition(horizontal, "column"),
    vertical: parseAxisPosition(vertical, "paragraph"),
  };
}

/**
 * An alignment takes precedence over an offset. An axis with neither still says what it is
 * relative to.
 */
function parseAxisPosition(axis: XmlElement | undefined, defaultOrigin: string): AxisPosition {
  const relativeTo = text(axis, "relativeFrom") ?? defaultOrigin;
  const align = findByFullName(axis, "wp:align");
  if (align) return definedFields({ relativeTo, alignment: getTextContent(align) || undefined });
  const offset = findByFullName(axis, "wp:posOffset");
  if (!offset) return { relativeTo };
  // Text that isn't a number gives 0, since NaN would spread through later sums; "-12" stays -12.
  return { relativeTo, posOffset: Number.parseInt(getTextContent(offset), 10) || 0 };
}

/**
 * A stored rotation of 5430000 is therefore 90.5 degrees.
 */
const ANGLE_UNITS_PER_DEGREE = 60000;

function parseTransform(xfrm: XmlElement | undefined): DrawingTransform | undefined {
  const angle = integer(xfrm, "rot");
  // Without a rotation or a flip there is no transform at all, rather than an empty object.
  return anyFields<DrawingTransform>({
    rotation: angle === undefined ? undefined : angle / ANGLE_UNITS_PER_DEGREE,
    flipH: flag(xfrm, "flipH"),
    flipV: flag(xfrm, "flipV"),
  });
}

/** A border in a colour of its own; those in colours of the theme stay in the file, but are not shown. */
function parseOutline(line: XmlElement | undefined): DrawingOutline | undefined {
  // A line without a fill, or with a fill that isn't a plain RGB colour, leaves this empty and so
  // gives no border, even if it has a width.
  const [color] = findAll(line, ["a:solidFill", "a:srgbClr"]);
  const rgb = text(color, "val");
  if (!rgb) return undefined;
  return definedFields<DrawingOutline>({
    width: integer(line, "w"),
    color: { rgb },
    style: text(findByFullName(line, "a:prstDash"), "val"),
  });
}

/** The relationship that leads to the picture, inside the package or, for a link, outside it. */
const extractBlipRId = (blip: XmlElement | undefined): string =>
  getAttribute(blip, "r", "embed") || getAttribute(blip, "r", "link") || "";

/** Some pictures come in a second form, as SVG. */
function extractSvgRId(blip: XmlElement | undefined): string {
  const extensions = getChildElements(findByFullName(blip, "a:extLst"));
  // Here the prefix doesn't matter, as the search goes by local name, unlike the search for the
  // list around it.
  const [svg] = extensions.flatMap((ext) => findChildren(ext, "svgBlip"));
  return getAttribute(svg, "r", "embed") ?? "";
}

/** Of the forms of a picture the first that a browser can show, else the first. */
function findShownForm(blips: readonly (XmlElement | undefined)[], context: ReadingContext) {
  // Every picture gives two candidates, its own data and then those of its SVG. Both carry the
  // relationship of the picture itself, so the image still points to the original when the SVG is
  // shown. Without an SVG the second candidate normally has no type and isn't chosen.
  const forms = blips.flatMap((blip) => {
    const rId = extractBlipRId(blip);
    return [rId, extractSvgRId(blip)].map((id) => ({ rId, ...resolveImageData(id, context) }));
  });
  // If nothing can be shown the first form still gives its relationship and name; without any
  // picture an empty relationship remains, so that the field is there in any case.
  return forms.find(isShown) ?? forms[0] ?? { rId: "" };
}

function resolveImageData(rId: string, { rels, media }: ReadingContext) {
  // Without a target nothing is known of the picture, and spreading undefined adds no fields to
  // the image.
  const target = rels?.get(rId)?.target;
  if (!target) return undefined;
  // Without a slash the search gives -1, and the slice from 0 keeps the whole target as the name.
  const filename = target.slice(target.lastIndexOf("/") + 1);
  const file = findMediaFile(target, media ?? new Map());
  // A file that was left packed has an address, which goes before the data URL. If no file is
  // found, as for a link to the outside, the type is worked out from the target and there is no
  // source.
  return file
    ? { src: file.address ?? file.dataUrl, mimeType: file.mimeType, filename }
    : { mimeType: getMediaMimeType(target), filename };
}

function findMediaFile(target: string, media: ReadonlyMap<string, MediaFile>) {
  // "/media/Photo.PNG" loses its slash, becomes "word/media/Photo.PNG" and then matches
  // "word/media/photo.png" by ignoring case.
  const path = target.replace(/^\/+/, "");
  // The last candidate differs from the first only for a path that already begins with "word/": it
  // then looks in a folder of that name inside "word".
  for (const candidate of [normalizeMediaPath(path), path, `word/${path}`]) {
    // The exact path goes first, so that of two files whose names differ in case the one that is
    // meant is found.
    const file = media.get(candidate) ?? getMapCaseInsensitive(media, candidate);
    if (file) return file;
  }
  return undefined;
}

/**
 * Targets are usually relative to the folder of the main part, while the media are stored under
 * their full path in the package.
 */
const normalizeMediaPath = (path: string) => (path.startsWith("word/") ? path : `word/${path}`);
