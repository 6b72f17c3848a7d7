import { brokenOff, refused, saidNothing } from "../askModel";
import { isRefusal } from "./isRefusal";
import { withoutMarkup } from "./withoutMarkup";

/**
 * The texts in what a model has said, without remarks around them. They may stand in the manuscript at
 * the press of a key, so what looks like a remark stays if the passage has its like.
 */
export function readAnswers(content: string, passage: string): string[] {
  const marked = [...content.matchAll(/<answer>(.*?)(<\/answer>|$)/gis)];
  if (marked.some(([, , end]) => !end)) throw brokenOff();
  const answers =
    marked.length > 0 ? marked.map(([, text = ""]) => text) : [bare(content, passage)];
  const texts = answers
    .map((answer) => withoutQuotes(withoutMarkup(answer, passage), passage))
    .filter(Boolean);
  if (texts.length === 0) throw saidNothing();
  const usable = texts.filter((text) => !isRefusal(text, passage));
  if (usable.length === 0) throw refused(texts[0]!);
  return usable;
}

/** Some models forget the marks, and talk. */
const bare = (content: string, passage: string): string =>
  REMARKS.reduce(
    (text, remark) => (remark.test(`\n${passage}\n`) ? text : text.replace(remark, "")),
    content.replace(FENCED, "$1"),
  );

const FENCED = /^(?:.*?\n)?```\w*\n(.*?)\n```.*$/s;
// Of several empty lines only the first begins a remark: an answer may hold thousands.
const REMARKS = [
  /^[^\p{L}]*(sure|certainly|of course|absolutely|here)\b.*:[^\p{L}:\n]*\n([^\p{L}]*\n)?/iu,
  /\n(?<!\n[\s*_#]*?\n)[\s*_#]*(notes?|changes|changes made|explanation)[*_]*:.*$/is,
  /\n(?<!\n\s*?\n)\s*(let me know|feel free|(i )?hope this helps|would you like me to)\b[^\n]*(\n\s*)?$/i,
];

const withoutQuotes = (answer: string, passage: string): string =>
  HAS_QUOTES.test(passage) ? answer : answer.replace(QUOTED, "$1$2").trim();

const HAS_QUOTES = /["“”„«»‘]|(^|\s)'/;
// Between single marks, one that stands between letters is an apostrophe.
const QUOTED = /^(?:["“„«»]([^"“”„«»]*)["“”«»]|['‘]((?:[^'‘’]|(?<=\p{L})['’](?=\p{L}))*)['’])$/u;
