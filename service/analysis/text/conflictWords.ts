/**
 * Words of struggle and fear, by language. Those of up to three letters stand for themselves, the
 * others for all that begins like them.
 */
const CONFLICT = new Map(
  Object.entries({
    en: `afraid alarm anger angr attack beat betray blood broke burn burst cried crime cruel cry curse
      danger dark dead death desper destroy die died dread enemi enemy escap evil explo fail fear fight flee
      fled fought furious gun guns hate hid hit horror horrif hurt kill knife lie lied lost mad murder panic
      quarrel rage ran revenge scream shock shot shout slam smash steal stop struck struggl suspic sword
      terrib terrif terror threat trap trembl violen war wars warn weapon wound wrath`,
    de: `angst angriff blut böse brach brann drohen droht dunkel entsetz erschrak feind flieh floh flucht
      furcht gefahr gewalt grausam hass hasst kampf kämpf krieg lüge lügt messer mord panik pistole rache
      schlag schlug schmerz schock schoss schrei schrie schuss sterb starb streit tod tot töt trän verlor
      verrat verzweif waffe warn weint wunde wut wütend zitter zorn`,
    fr: `arme attaqu bless bless cadavre colère combat coup couteau craint crainte cri cris crime crier cruel
      danger désesp détest détrui douleur effray ennemi enfui épouvant frapp fuir fuite furieu guerre haine
      hurl larme menac mensonge ment meurtr mort mour panique peur piège pistolet pleur querell rage sang
      terr tira trahi trembl tué tuer vengea veng violen`,
    es: `amenaz arma asesin atac bala cuchillo cruel daño desesper destru discut dolor enemig furi golpe
      grit guerra herid huir huy llor lucha matar mató mentir mentira miedo morir muert murió odia odio
      pánico peligr pelea pistola rabia sangre temb temor terror traici trampa vengan venganza violen`,
    it: `arma assassin attacc bugia colpi colpo coltello crudel disper distru dolore ferit fugg fuga furi
      grid guerra lacrim litig lotta menti minacc mori mort nemic odia odio panico paura pericol piang pistola
      rabbia sangue sparo sparò terror trapp tradi trema uccid ucciso urla vendett violen`,
    pt: `ameaç arma assassin atac bala briga choro chor cruel desesper destru dor faca ferid fug fúria grit
      guerra inimig lágrim luta mata matou medo mentir mentira morr mort ódio odeia pânico perigo pistola raiva
      sangue terror trai treme vingan violen`,
    nl: `aanval angst bang bloed boos brul dood doden doodde gevaar gevecht geweld geweer haat huil kwaad leugen
      mes moord oorlog paniek pijn pistool ruzie schok schoot schreeuw schrok sloeg sterf stierf strijd trilde
      vecht verraad vijand vlucht vocht waarsch wanhoop wapen woede woedend wond wraak`,
    sv: `anfall arg blod bråk dog död döda fara fiende flydde fly förråd gråt hat hot kamp kniv krig lögn
      mord panik pistol rasand rädd rädsla skadad skott skrek skrik slag slog slogs smärta strid sår vapen
      varna vrede våld ångest`,
    da: `angreb angst blod dræb død døde dø drap fare fjende flugt flygte frygt gråd græd had hader kamp kniv
      krig løgn mord panik pistol raseri redd ræd skreg skrig skudd skud slag slog smerte strid sår trus truss
      vold vrede våben våpen`,
    pl: `atak ból broń gniew grozi groźb kłam kłótni krew krwi krzy lęk mord nienawi niebezp nóż ofiar panik
      pistolet płacz płaka strach strzał strzel śmier umar umier ucie walcz walk wojn wróg wrog wściek zabi
      zabó zdrad zemst`,
  }).map(([code, words]) => [code, toPattern(words.split(/\s+/))]),
);

/**
 * Builds one pattern for a language's whole list. `CONFLICT` above calls this while the module
 * loads, which works because a function declaration is hoisted; an arrow function in a `const` at
 * this place would throw. The words go into the pattern unescaped, so the lists may hold letters
 * only.
 */
function toPattern(words: readonly string[]): RegExp {
  // The length decides, not a mark in the list: "war" must stand alone, while "wars" with its four
  // letters is already a beginning. An ending that a short word needs has to be listed as a word
  // of its own.
  const whole = words.filter((word) => word.length < 4);
  const beginnings = words.filter((word) => word.length >= 4);
  // In "She warned of wars, not warmth", "war" fails before the "n" and "warn" matches instead;
  // "wars" matches as a beginning; "warmth" matches nothing. That makes two. The lookbehind keeps
  // "toward" out and stops a second match within the same word. `\p{L}` is used since `\b` doesn't
  // take letters such as "ö" or "ł" for parts of a word.
  const pattern = `(?<!\\p{L})(?:(?:${whole.join("|")})(?!\\p{L})|${beginnings.join("|")})`;
  // `u` is needed for `\p{L}`, `i` lets a word at the beginning of a sentence count, and `g` makes
  // `match` return all the matches.
  return new RegExp(pattern, "giu");
}

/**
 * `match` gives null when it finds nothing, hence the 0. A code without a list gets a pattern that
 * can't match in a text of one character or more. The patterns are shared between calls, which is
 * fine with `match`, as it starts from the beginning each time.
 */
export const countConflictWords = (text: string, languageCode: string): number =>
  text.match(CONFLICT.get(languageCode) ?? /$^/g)?.length ?? 0;
