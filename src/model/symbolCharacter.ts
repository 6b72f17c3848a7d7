import type { RunContent } from "./paragraph";

type SymbolContent = Extract<RunContent, { type: "symbol" }>;

/**
 * Symbol fonts have pictures in the places of letters. These are the characters of other fonts that
 * look most like them, sixteen codes a line; a blank stands where none comes near.
 */
const PICTURES = new Map([
  [
    "symbol",
    [
      " !∀#∃%&∋()∗+,−./",
      "0123456789:;<=>?",
      "≅ΑΒΧΔΕΦΓΗΙϑΚΛΜΝΟ",
      "ΠΘΡΣΤΥςΩΞΨΖ[∴]⊥_",
      "‾αβχδεφγηιϕκλμνο",
      "πθρστυϖωξψζ{|}∼ ",
      "                ",
      "                ",
      "€ϒ′≤⁄∞ƒ♣♦♥♠↔←↑→↓",
      "°±″≥×∝∂•÷≠≡≈…│─↵",
      "ℵℑℜ℘⊗⊕∅∩∪⊃⊇⊄⊂⊆∈∉",
      "∠∇®©™∏√⋅¬∧∨⇔⇐⇑⇒⇓",
      "◊〈®©™∑⎛⎜⎝⎡⎢⎣⎧⎨⎩⎪",
      " 〉∫⌠⎮⌡⎞⎟⎠⎤⎥⎦⎫⎬⎭ ",
    ].join(""),
  ],
  [
    "wingdings",
    [
      " ✏✂✁    ☎✆✉✉    ",
      "      ⌛⌨      ✇✍",
      "✍✌   ☜☞☝☟✋☺☺☹ ☠⚐",
      "⚑✈☼ ❄✞✞✠✠✡☪☯ॐ☸♈♉",
      "♊♋♌♍♎♏♐♑♒♓&&●❍■□",
      "□❑❒◆◆◆❖◆⌧⍓⌘❀✿❝❞▯",
      "⓪①②③④⑤⑥⑦⑧⑨⑩⓿❶❷❸❹",
      "❺❻❼❽❾❿❧☙☙❧☙❧❧☙·•",
      "▪○○○◉◎○▪◻✦✦★✶✴✹✵",
      "⌖⌖◇⌑ ✪✰◷◷◷◷◷◷◷◷◷",
      "◷◷◷↲↳↰↱↵↴↩↪❦❦❦❦❦",
      "❦❦❦❦❦⌫⌦◄➢▲▼←➲↑↓←",
      "→↑↓↖↗↙↘←➔↑↓↖↗↙↘⇦",
      "⇨⇧⇩⇔⇕⇖⇗⇙⇘▭▫✗✓☒☑⊞",
    ].join(""),
  ],
  [
    "wingdings 2",
    [
      " ✎✒✏✏✄✂☎☎▯▯▯▯▯▯▯",
      "▯▯  ▭▭  ◎     ☜☞",
      "☚☛☜☞☚☛☝☟☝☟☝☟☝☟✋✗",
      "✓☒☑☒☒⊗⊗⊘⊘&&&&‽‽‽",
      "‽❧☙☙❧❧☙☙❧⓪①②③④⑤⑥",
      "⑦⑧⑨⑩⓿❶❷❸❹❺❻❼❽❾❿ ",
      "☉○☽☾¶✝✝◷◷◷◷◷◷◷◷◷",
      "◷◷◷❖❖·••●○○○○⊙◉▪",
      "▪▪■□□□□▣▣▣▣◆◆◆◆◇",
      "◈◈◈◈♦♦♦♦◊◊◖◗◓◒■◆",
      "⬟⬟⬣⬢⬢⬢++✚✚✚✚✚×✕✕",
      "✖✖✖✖******✱✱✱✱✱✱",
      "✳✳✳✳✳▲▲✦✦★★✶✶✷✸✹",
      "✹▲✦✯✶✹✦✦※⁂      ",
    ].join(""),
  ],
  [
    "wingdings 3",
    [
      " ←→↑↓↖↗↙↘⇤⇥⤒⤓↖↗↙",
      "↘↔↕⇠⇢⇡⇣↯↲↳↰↱⬑⬏⬐⬎",
      "↵↳↵↳⇆⇵↹↨⇇⇉⇈⇊↶↺↺↺",
      "↻↺⎋⌤⌃⌥␣␣⇪⇪⇦⇨⇦⇨⇦⇨",
      "⇦⇨⇦⇨⇦⇨←→↑↓↖↗↙↘↔↕",
      "▲▼△▽◀▶◁▷◣◢◤◥◀▶▲ ",
      "▼▲▼◀▶◀▶▲▼←→↑↓←→↑",
      "↓←→↑↓←→↑↓←→↑↓←→↑",
      "↓←→↑↓←→←→←→←▬▬▬▬",
      "→←→☜☞⇐⇒⇑⇓←→↑↓←→↑",
      "↓←→↑↓←→↑↓↲↳↰↱⬑⬏⬐",
      "⬎←→↑↓↖↗↙↘←→↑↓↖↗↙",
      "↘←→↑↓↖↗↙↘◀▶▲▼⇦⇨⇧",
      "⇩               ",
    ].join(""),
  ],
  [
    "webdings",
    [
      "              ▦/",
      "_□❐◀▶▲▼«»⇤⇥‖■●A☑",
      "⚒ ⌂⌂⌂ ⌂⌂⌂☂  ⌕△⊙ ",
      "△△  ⛴    ❥❀ \\   ",
      "↻✔ □   ■ ℹ✈ ✦ ●⛵",
      " ↻✕?   ⚑⊘⊖⊘ │ ↯ ",
      "♂♀♂♀   ⛷        ",
      " $   †  ✯✉✉✉✉   ",
      " ◷▦⊠         ▣ ♫",
      "   ◎            ",
      " ⌨   ☎☎ ☎☎      ",
      "    ●☼☼☁☂☁❄☂↯  ≋",
      "☾       Ⓟ♿△     ",
      " ✈     ←→↑↓ ⊕⊕⊕ ",
    ].join(""),
  ],
]);
const FIRST_CODE = 0x20;
const UNKNOWN_PICTURE = "◆";

/** The character that shows a symbol. Like every place in a text it is a single UTF-16 unit. */
export function nearestCharacter({ font, char }: SymbolContent): string {
  const code = Number.parseInt(char, 16);
  // Symbol fonts have their pictures twice: at the codes of letters, and moved up from there.
  const isMoved = code >= 0xf000 && code <= 0xf0ff;
  const pictures = PICTURES.get(font.toLowerCase());
  if (pictures || isMoved) {
    return pictures?.charAt((code & 0xff) - FIRST_CODE).trim() || UNKNOWN_PICTURE;
  }
  const character = String.fromCodePoint(code >= FIRST_CODE && code <= 0xffff ? code : 0);
  return /[\p{L}\p{M}\p{N}\p{P}\p{S}\p{Zs}]/u.test(character) ? character : UNKNOWN_PICTURE;
}
