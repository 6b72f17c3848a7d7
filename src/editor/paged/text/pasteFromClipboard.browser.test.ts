/*
 * Pastes HTML as different programs write it into a view outside the page, and compares the words,
 * marks and paragraphs that come of it. A second test pastes at an empty title, once as HTML and
 * once as plain text; both ways must go on in the style that follows the title.
 */
import { EditorState } from "prosemirror-state";
import { EditorView } from "prosemirror-view";
import { expect, test } from "vitest";
import { createParagraphStylesPlugin } from "../../schema/base/paragraphStyles";
import { editingProps } from "../../schema/editingProps";
import { p, show, stateOf } from "../../schema/testDocs";
import { pasteFromClipboard } from "./pasteFromClipboard";

// Emphasis can come from a class: `Thought` makes "Why?" italic, while on "left" the inline style
// wins over `Body`. The comment and its anchor vanish, and the list sign becomes a bullet and a
// tab. A `b` of normal weight is not bold, and a lettered list that starts at 2 begins with "b.".
// A picture gives its `alt` text, and the line break that ends the letter adds no paragraph.
test.each([
  [
    "a word processor",
    `<html><head><style><!-- p.MsoNormal {font-size:12pt} span.Thought {font-style:italic}
     span.Body {font-style:normal} --></style></head>
     <body><p class=MsoNormal><span style='mso-tab-count:1'>&nbsp;&nbsp; </span><span class=Thought>Why?</span><a
     class=msocomanchor href="#_msocom_1">[RB1]</a><span style='mso-spacerun:yes'>&nbsp; </span>He <span class=Body
     style='font-style:italic'>left</span>.</p>
     <p class=MsoNormal><o:p>&nbsp;</o:p></p>
     <p><![if !supportLists]><span style='mso-list:Ignore'>·<span>&nbsp;&nbsp; </span></span><![endif]>Rope</p>
     <div style='mso-element:comment-list'><p>Is he?</p></div></body></html>`,
    "tab()<italic>Why?</>  He <italic>left</>. /  / •tab()Rope|",
  ],
  [
    "an online editor",
    `<b style="font-weight:normal"><p><span style="white-space:pre-wrap">One.  </span><span
     style="font-style:italic">Two</span></p><br /><br /><ol start="2" type="a"><li><p>
     x</p></li><li>y</li></ol><p><span style="vertical-align:super">3</span></p></b>`,
    "One.  <italic>Two</> /  /  / b.tab()x / c.tab()y / <superscript>3|</>",
  ],
  [
    "a letter",
    `<div>Dear<span class="Apple-converted-space">&nbsp;</span><i>Ruth</i>,<div><br></div><div>Yes <img alt="😀"
     src="https://a.org/1.png"> <a href="#top">up</a></div></div><br class="Apple-interchange-newline">`,
    "Dear <italic>Ruth</>, /  / Yes 😀 up|",
  ],
  [
    "a chat",
    `<span style="white-space: pre-wrap">One\n\n\tTwo\nThree\nFour</span>`,
    "One /  / tab()Two / Three / Four|",
  ],
])("text from %s keeps its emphasis and its paragraphs", (_program, html, expected) => {
  const view = new EditorView(null, { ...editingProps, state: stateOf("|") });
  pasteFromClipboard(view, { html, text: "" });
  expect(show(view.state)).toBe(expected);
});

// Empty HTML sends the second case through `insertPlainText`; in the first, `text` is not used.
test.each([
  ["with its looks", "<p>One</p><p>Two</p>"],
  ["as plain text", ""],
])("a chapter pasted at its title %s is written behind that", (_how, html) => {
  const title = { defaultTextFormatting: { bold: true }, _styleFormatting: {} };
  const body = { defaultTextFormatting: null, _styleFormatting: {} };
  const styles = createParagraphStylesPlugin({
    attrsOf: (styleId) => (styleId === "Title" ? title : body),
    nextOf: (styleId) => (styleId === "Title" ? "Body" : undefined),
  });
  const { doc } = stateOf(p({ styleId: "Title", ...title }));
  // With no selection given, the state begins with the caret at the start, here in the empty
  // title.
  const state = EditorState.create({ doc, plugins: [styles] });
  const view = new EditorView(null, { ...editingProps, state });
  pasteFromClipboard(view, { html, text: "One\nTwo" });
  // "One" has the title's bold; "Two" has no mark, and its style is all that is shown of its
  // attributes.
  expect(show(view.state)).toMatch(/^<bold>One<.* \/ Two\|\{styleId:Body\}$/);
});
