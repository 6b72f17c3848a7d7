/**
 * Holds the small words, titles and place nouns of ten languages and picks from them the language
 * of a book. recognizeLanguage scores a sample of the text against three lists of each entry and
 * returns the best entry whole, so its other lists and its code come along. That code tells
 * namesOfTimesAndLanguages in which language to ask Intl for days, months and languages, to which
 * it adds the holidays. The sets hold lower-case words and match exactly, so the case of a word
 * matters when it is looked up.
 */
type Words = ReadonlySet<string>;

/** The small words that tell what stands beside them. All in lower case. */
export interface Language {
  /**
   * Goes straight to Intl.DateTimeFormat and Intl.DisplayNames, which throw a RangeError unless it
   * is a well-formed language tag.
   */
  code: string;
  /** "he" and "she". */
  pronouns: Words;
  /** What people do most in novels. */
  verbs: Words;
  /** What follows a name at the beginning of a sentence, beside what is known of the book's verbs. */
  afterNames?: RegExp;
  /** What follows other words there, and no name: "Will you", "Mark my words". */
  neverAfterNames?: Words;
  /** People's names have none before them. */
  determiners: Words;
  /** Places have them before their names far more often than people. */
  placePrepositions: Words;
  /** "the river Arnon", "the land of Goshen". */
  placeNouns: Words;
  /** Places have them, and people are some. */
  rulers: Words;
  /** Of men, or of both. */
  titles: Words;
  /**
   * Shares no word with `titles`: Spanish has "dra" here and "dr" there. Both overlap with
   * `rulers`, so "queen" is a ruler and a woman's title at once.
   */
  womensTitles: Words;
  /** "Aunt Polly", not "aunt Polly", which is no more than somebody's aunt. */
  capitalizesTitles?: true;
  /** Every noun is capitalized, not names alone. */
  capitalizesNouns?: true;
}

/**
 * Splits at any run of white space, so a long list may be wrapped and indented inside a template
 * literal. The text must begin and end with a word, or the set gets an empty member. Repeated
 * words are kept once.
 */
const words = (text: string): Words => new Set(text.split(/\s+/));

/**
 * Stays a string because the English entry joins these words with "|" into a pattern. They go in
 * unescaped, so none may contain a sign with a meaning there. The pattern's last branch takes
 * regular past forms with two letters or more before "ed": "nodded" passes by it, but "led" and
 * "fed" match only because they are listed.
 */
const AFTER_ENGLISH_NAMES = `and or with who whose never always still just only then also too at on from
  is was has had did does could would should might must can became began bent bit blew
  bore bought broke brought built burst came caught chose clung could crept cut dealt drank drew drove dug
  ate fed fell felt fled flew flung forgot forgave fought found froze gave got grew ground held heard hid
  hit hung hurt kept knelt knew laid lay leant led left lent let lit lost made meant met paid put quit ran
  rang read rode rose sang sank sat saw sent set shone shook shot shut slept slid smelt sold spent spoke
  spun spat sprang stole stood stuck stung strode struck swam swept swore swung taught tore told took threw
  understood woke went wept won wore wrote`;

/**
 * The order decides ties. Pronouns, determiners and place prepositions are also the evidence for
 * recognition, so a word added to one of them shifts the scores: "in" counts for English, German,
 * Italian and Dutch alike. The entry "da" has Norwegian forms such as "hennes" beside Danish
 * "hendes", so text in either language scores there.
 */
const LANGUAGES: readonly Language[] = [
  {
    code: "en",
    pronouns: words("he she"),
    verbs: words(
      `said asked replied answered cried whispered thought says asks laughed smiled nodded looked`,
    ),
    afterNames: new RegExp(`^(?:${AFTER_ENGLISH_NAMES.replace(/\s+/g, "|")}|\\p{L}{2,}ed)$`, "u"),
    neverAfterNames:
      words(`you i he she it we they me him us them my your his her its our their the a an
      this that these those anyone anybody someone somebody`),
    determiners: words("the a an this that these those some any no every each another"),
    placePrepositions: words(
      "in on at to from into near towards toward through over beyond across around outside",
    ),
    placeNouns:
      words(`land country kingdom province county city town village port island isle river lake sea bay valley
      mount mountain mountains plain plains desert wilderness forest coast cape gulf strait`),
    rulers: words("king kings queen queens"),
    titles: words(`mr dr doctor sir lord captain colonel general major lieutenant sergeant admiral
      commander corporal inspector detective constable officer agent professor president senator judge
      king prince duke count baron emperor father brother uncle cousin grandpa reverend rev pastor
      bishop abbot squire esq master monsieur`),
    capitalizesTitles: true,
    womensTitles:
      words(`mrs ms miss lady dame queen princess duchess countess baroness empress mother
      sister aunt auntie grandma mistress madam madame mademoiselle`),
  },
  {
    code: "de",
    pronouns: words("er sie"),
    verbs: words(
      `sagte fragte antwortete rief flüsterte dachte meinte lachte lächelte nickte sah sagt fragt`,
    ),
    determiners:
      words(`der die das den dem des ein eine einen einem einer eines kein keine keinen keinem
      keiner mein meine meinen meinem meiner dein deine deinen deinem deiner sein seine seinen seinem
      seiner ihr ihre ihren ihrem ihrer unser unsere unseren unserem unserer euer eure dieser diese
      dieses diesen diesem jeder jede jedes jeden jedem welche welcher viel viele mehr etwas alle allen
      im am zum zur beim vom ins ans`),
    placePrepositions: words("in nach aus bei durch über"),
    placeNouns: words(
      "land königreich provinz stadt dorf hafen insel fluss see bucht tal berg wüste wald küste",
    ),
    rulers: words("könig könige königin"),
    titles:
      words(`herr herrn doktor dr professor graf könig kaiser prinz herzog baron onkel kommissar
      hauptmann leutnant oberst general pater bruder`),
    womensTitles: words(`frau fräulein gräfin königin kaiserin prinzessin herzogin baronin tante
      schwester`),
    capitalizesTitles: true,
    capitalizesNouns: true,
  },
  {
    code: "fr",
    pronouns: words("il elle"),
    verbs: words(
      `dit demanda répondit cria murmura pensa sourit répliqua rit regarda demande répond`,
    ),
    determiners:
      words(`le la les l un une des du au aux mon ma mes ton ta tes son sa ses notre nos votre
      vos leur leurs ce cet cette ces quel quelle chaque`),
    placePrepositions: words("à en dans vers"),
    placeNouns:
      words(`pays royaume province ville village port île rivière fleuve lac mer baie vallée mont montagne
      désert forêt côte`),
    rulers: words("roi rois reine"),
    titles:
      words(`m monsieur docteur dr professeur comte marquis duc baron roi prince capitaine colonel
      général commissaire inspecteur maître père frère oncle`),
    womensTitles:
      words(`madame mme mademoiselle mlle comtesse marquise duchesse baronne reine princesse
      mère sœur tante`),
  },
  {
    code: "es",
    pronouns: words("él ella"),
    verbs: words(
      `dijo preguntó respondió contestó gritó murmuró susurró pensó sonrió miró dice pregunta`,
    ),
    determiners: words(`el la los las un una unos unas mi mis tu tus su sus nuestro nuestra nuestros
      nuestras este esta estos estas ese esa aquel aquella cada al del lo`),
    placePrepositions: words("en hacia desde hasta"),
    placeNouns:
      words(`país reino provincia ciudad pueblo aldea puerto isla río lago mar bahía valle monte montaña
      desierto bosque costa`),
    rulers: words("rey reyes reina"),
    titles: words(`señor sr don doctor dr profesor capitán coronel general inspector comisario rey
      príncipe conde duque padre hermano tío fray`),
    womensTitles:
      words(`señora señorita sra srta doña doctora dra profesora inspectora reina princesa
      condesa duquesa madre hermana tía sor`),
  },
  {
    code: "it",
    pronouns: words("lui lei egli ella"),
    verbs: words(`disse chiese rispose gridò mormorò sussurrò pensò sorrise guardò dice chiede`),
    determiners:
      words(`il lo la i gli le l un uno una mio mia tuo tua suo sua nostro nostra vostro vostra
      loro questo questa quel quella quello ogni al allo alla del dello della dal dalla nel nello nella
      sul sulla`),
    placePrepositions: words("a in verso"),
    placeNouns:
      words(`paese regno provincia città villaggio porto isola fiume lago mare baia valle monte montagna
      deserto bosco costa`),
    rulers: words("re regina"),
    titles:
      words(`signor signore sig don dottor dottore dott professor professore ispettore commissario
      capitano colonnello generale re principe conte duca padre fratello zio`),
    womensTitles:
      words(`signora signorina donna dottoressa professoressa regina principessa contessa
      duchessa madre suor zia`),
  },
  {
    code: "pt",
    pronouns: words("ele ela"),
    verbs: words(
      `disse perguntou respondeu gritou murmurou sussurrou pensou sorriu olhou diz pergunta`,
    ),
    // Without "o" and "a", which stand before people's names too.
    determiners:
      words(`um uma uns umas meu minha meus minhas teu tua seu sua seus suas nosso nossa este
      esta esse essa aquele aquela cada`),
    placePrepositions: words("em para"),
    placeNouns:
      words(`país reino província cidade vila aldeia porto ilha rio lago mar baía vale monte montanha
      deserto floresta costa`),
    rulers: words("rei reis rainha"),
    titles:
      words(`senhor sr dom doutor dr professor capitão coronel inspetor rei príncipe conde padre
      irmão tio`),
    womensTitles:
      words(`senhora senhorita sra srta dona doutora dra professora rainha princesa condessa
      madre irmã tia`),
  },
  {
    code: "nl",
    pronouns: words("hij zij ze"),
    verbs: words(
      `zei vroeg antwoordde riep fluisterde dacht lachte glimlachte knikte keek zegt vraagt`,
    ),
    determiners: words(
      "de het een mijn jouw je zijn haar ons onze jullie hun dit dat deze die elke",
    ),
    placePrepositions: words("in naar uit"),
    placeNouns: words(
      "land koninkrijk provincie stad dorp haven eiland rivier meer zee baai dal berg woestijn bos kust",
    ),
    rulers: words("koning koningen koningin"),
    titles:
      words(`meneer mijnheer dokter dr professor kapitein kolonel inspecteur koning prins graaf baron
      pater broeder oom`),
    womensTitles: words("mevrouw juffrouw koningin prinses gravin barones zuster tante"),
  },
  {
    code: "sv",
    pronouns: words("han hon"),
    verbs: words(
      `sa sade frågade svarade ropade viskade tänkte log skrattade nickade såg säger frågar`,
    ),
    determiners:
      words(`en ett den det de min mitt mina din ditt dina sin sitt sina hans hennes vår vårt
      våra deras denna detta varje`),
    placePrepositions: words("i från till"),
    placeNouns: words(
      "landet riket staden byn hamnen ön floden sjön havet viken dalen berget öknen skogen kusten",
    ),
    rulers: words("kung kungen drottning drottningen"),
    titles: words("herr doktor dr professor kapten kung prins greve baron farbror morbror"),
    womensTitles: words("fru fröken drottning prinsessa grevinna moster faster"),
  },
  {
    code: "da",
    pronouns: words("han hun"),
    verbs: words(
      `sagde sa spurgte spurte svarede svarte råbte ropte hviskede hvisket tænkte tenkte smilede smilte`,
    ),
    determiners:
      words(`en et den det de min mit mine din dit dine sin sit sine hans hendes hennes vores
      vår deres denne dette hver`),
    placePrepositions: words("i fra til"),
    placeNouns: words(
      "landet riget byen havnen øen floden søen havet bugten dalen bjerget ørkenen skoven kysten elva øya",
    ),
    rulers: words("konge kongen dronning dronningen"),
    titles: words("herr hr doktor dr professor kaptajn kaptein konge kong prins greve baron onkel"),
    womensTitles: words("fru frøken frk dronning prinsesse grevinde grevinne tante"),
  },
  {
    code: "pl",
    pronouns: words("on ona"),
    verbs: words(
      `powiedział powiedziała zapytał zapytała spytał spytała odpowiedział odpowiedziała krzyknął krzyknęła szepnął szepnęła pomyślał pomyślała`,
    ),
    determiners: words("ten ta to ci te mój moja moje twój twoja jego jej swój swoja każdy każda"),
    placePrepositions: words("w we do"),
    placeNouns:
      words(`kraj kraju królestwo miasto miasta mieście wieś wsi port portu wyspa wyspie rzeka rzeki jezioro
      morze dolina góra góry pustynia las`),
    rulers: words("król króla królowa"),
    titles:
      words(`pan pana panu panem doktor dr profesor kapitan pułkownik inspektor komisarz król książę
      hrabia baron ksiądz ojciec brat wuj wujek`),
    womensTitles: words(
      `pani panią panna królowa księżniczka księżna hrabina matka siostra ciotka ciocia`,
    ),
  },
];

/**
 * Serves as two limits: the words after which no further paragraph is read, and the characters
 * taken from each paragraph. 5000 characters hold at most 2500 separate words, and a sample of
 * exactly 5000 still admits one more paragraph, so it never exceeds 7500.
 */
const SAMPLE_WORDS = 5000;

/** The language whose small words are the most frequent. */
export function recognizeLanguage(paragraphs: Iterable<string>): Language {
  // Keeps repeats, since frequency is what counts. Runs of letters end at an apostrophe, so
  // "l’homme" gives "l" and "homme", and the French determiner "l" can match. Cutting each
  // paragraph also bounds the arguments that the spread passes to push; a whole book could
  // overflow the stack.
  const sample: string[] = [];
  for (const paragraph of paragraphs) {
    if (sample.length > SAMPLE_WORDS) break;
    // A paragraph may hold the whole book.
    sample.push(...(paragraph.slice(0, SAMPLE_WORDS).match(/\p{L}+/gu) ?? []));
  }
  // Counts running words as written, each once even if two lists hold it. "He was in the garden
  // and she was at the door" scores 5 for English: "in", "the", "she", "at", "the", but not the
  // capitalized "He". German, Italian and Dutch get 1 for "in".
  const score = ({ pronouns, determiners, placePrepositions }: Language) =>
    sample.filter((word) =>
      [pronouns, determiners, placePrepositions].some((smallWords) => smallWords.has(word)),
    ).length;
  // Only a strictly higher score displaces the best so far, so the earlier entry wins a tie.
  // Without any text each scores 0 and English, the first, is returned. A book in a language that
  // has no entry still gets one of these, never undefined.
  return LANGUAGES.map((language) => ({ language, score: score(language) })).reduce((best, next) =>
    next.score > best.score ? next : best,
  ).language;
}

/**
 * One list for every language, since Intl offers no names of holidays. It is split at white space,
 * so each holiday has to be a single word.
 */
const HOLIDAYS = `christmas easter halloween michaelmas thanksgiving weihnachten ostern pfingsten silvester
  noël pâques navidad pascua natale pasqua natal páscoa kerstmis pasen jul påsk påske wielkanoc`;

/** Called upon far more often than they take part. */
export const EXCLAMATIONS = words(
  "god lord heaven heavens hell jesus christ gott himmel dieu ciel dios cielo dio deus céu hemel gud bóg boże",
);

/** Days, months, holidays and languages: capitalized in some languages, and never people or places. */
export function namesOfTimesAndLanguages({ code }: Language): Words {
  // Seven days in a row cover each weekday once, whichever they begin with. The formatters and
  // Date.UTC share a time zone, so midnight isn't shown as the day before. A compound such as
  // Portuguese "segunda-feira" stays whole, as it does in readWords.
  const day = new Intl.DateTimeFormat(code, { weekday: "long", timeZone: "UTC" });
  const month = new Intl.DateTimeFormat(code, { month: "long", timeZone: "UTC" });
  // Names languages in the book's own language: "de" becomes "German" for an English book and
  // "Deutsch" for a German one. Where it knows no name it gives back the code, which is its
  // default fallback.
  const language = new Intl.DisplayNames(code, { type: "language" });
  // Lowered because the formatters follow each language's spelling: "Montag" in German, "lundi" in
  // French. The formatters and the set are built anew at each call, so a caller with many words
  // should ask once and keep the set.
  return new Set(
    [
      ...words(HOLIDAYS),
      ...Array.from({ length: 7 }, (_, index) => day.format(Date.UTC(2024, 0, index + 1))),
      ...Array.from({ length: 12 }, (_, index) => month.format(Date.UTC(2024, index))),
      ...LANGUAGE_CODES.map((one) => language.of(one) ?? ""),
    ].map((name) => name.toLowerCase()),
  );
}

/**
 * Wider than LANGUAGES, since a book can mention languages that it can't be recognized as. It is
 * declared below the function that reads it, so that function must not be called before the module
 * has finished loading. A malformed code would make `of` throw.
 */
const LANGUAGE_CODES =
  "ar cs cy da de el en es fi fr ga gd he hi hu is it ja ko la nl no pl pt ro ru sv tr uk yi zh".split(
    " ",
  );
