/*
 * Generates `iconMap.ts` from the SVG files of the installed symbol package and puts the package's
 * licence beside it. The list of symbol names drives it all: for each name, `component` yields the
 * name of the export and `outline` the path data of its drawing. Two small maps hold the
 * exceptions, one for each of these steps. To add an icon, add its symbol to the list and run the
 * script again.
 */
import { copyFileSync, readFileSync, writeFileSync } from "node:fs";

// Writes the icons of the toolbar and its menus: node scripts/icons.mjs

const PACKAGE = "node_modules/@material-symbols/svg-400";
/**
 * Both folders are relative, so the script has to be started in the project's root.
 */
const FOLDER = "src/ui/icons";

/**
 * Any white space parts the names, so line breaks and empty lines only group them. The names
 * become the keys of `iconMap` as they stand.
 */
const SYMBOLS = `
undo redo print format_bold format_italic format_underlined strikethrough_s superscript subscript
link format_clear format_align_left format_align_center format_align_right format_align_justify
format_line_spacing format_list_bulleted format_list_numbered format_indent_increase
format_indent_decrease format_color_text ink_highlighter format_color_reset arrow_drop_down table
table_chart grid_on table_rows view_column border_all border_outer border_inner border_clear add
remove delete delete_sweep call_merge call_split drag_indicator

image format_image_left format_image_right horizontal_rule flip_to_back flip_to_front open_with tune
rotate_right rotate_left swap_horiz swap_vert

shapes

format_paint expand_more expand_less border_top border_bottom border_left border_right padding
text_rotation_none wrap_text height fit_width settings border_color format_color_fill
vertical_align_top vertical_align_center vertical_align_bottom

line_weight keyboard_arrow_up keyboard_arrow_down keyboard_arrow_left keyboard_arrow_right more_vert

page_break

arrow_back

check close add_comment comment edit_note person_add
`;

/** Components that are not called after their symbol. */
const COMPONENTS = new Map(
  Object.entries({
    format_bold: "Bold",
    format_italic: "Italic",
    format_underlined: "Underline",
    strikethrough_s: "Strikethrough",
    format_align_left: "AlignLeft",
    format_align_center: "AlignCenter",
    format_align_right: "AlignRight",
    format_align_justify: "AlignJustify",
    format_line_spacing: "LineSpacing",
    format_list_bulleted: "ListBulleted",
    format_list_numbered: "ListNumbered",
    format_indent_increase: "IndentIncrease",
    format_indent_decrease: "IndentDecrease",
    format_color_text: "TextColor",
    ink_highlighter: "Highlight",
    format_color_reset: "ColorReset",
    arrow_drop_down: "Dropdown",
    call_merge: "Merge",
    call_split: "Split",
  }),
);

/** Symbols whose drawing the package has under another name. */
const DRAWINGS = new Map(
  Object.entries({
    expand_more: "keyboard_arrow_down",
    expand_less: "keyboard_arrow_up",
    page_break: "insert_page_break",
  }),
);

/**
 * Without `trim`, the line break at the start would yield an empty first name.
 */
const symbols = SYMBOLS.trim().split(/\s+/);
/**
 * Without an entry in the map, each part of the name gets a capital and the underscores go:
 * `table_chart` becomes `IconTableChart`, while `format_bold` becomes `IconBold`. Two symbols must
 * not end up with the same name, since each is exported under it.
 */
const component = (symbol) =>
  `Icon${COMPONENTS.get(symbol) ?? symbol.replace(/(^|_)(.)/g, (_, _start, letter) => letter.toUpperCase())}`;

function outline(symbol) {
  const file = `${PACKAGE}/outlined/${DRAWINGS.get(symbol) ?? symbol}.svg`;
  // The path must stand right before the closing tag at the very end of the file. A failed match
  // gives an empty list, and so the error below.
  const [, path] = readFileSync(file, "utf8").match(/<path d="([^"]+)"\/><\/svg>$/) ?? [];
  if (!path) throw new Error(`${file} is not a single outline`);
  return path;
}

// The whole text is put together before anything is written, so a drawing that can't be read
// leaves the former file as it was.
writeFileSync(
  `${FOLDER}/iconMap.ts`,
  `// Written by scripts/icons.mjs. The outlines are those of the Material Symbols,
// under the Apache License 2.0: see the file LICENSE beside this one.

import { glyph, type IconComponent } from "./SvgIcon";

${symbols.map((symbol) => `export const ${component(symbol)} = glyph(\n  "${outline(symbol)}",\n);`).join("\n")}

/** Every icon that the toolbar, its menus and the comments may name. */
export const iconMap: Readonly<Record<string, IconComponent>> = {
${symbols.map((symbol) => `  ${symbol}: ${component(symbol)},`).join("\n")}
};
`,
);
copyFileSync(`${PACKAGE}/LICENSE`, `${FOLDER}/LICENSE`);
