/** Both texts are in the Hunspell format. */
interface DictionaryFiles {
  aff: string;
  dic: string;
}

/** British English for "en-GB", American English for all else. */
export async function loadDictionaryFiles(locale: string): Promise<DictionaryFiles> {
  // By their paths, since the packages give them out in Node only.
  const [aff, dic] = await Promise.all(
    locale === "en-GB"
      ? [
          import("/node_modules/dictionary-en-gb/index.aff?raw"),
          import("/node_modules/dictionary-en-gb/index.dic?raw"),
        ]
      : [
          import("/node_modules/dictionary-en/index.aff?raw"),
          import("/node_modules/dictionary-en/index.dic?raw"),
        ],
  );
  return { aff: aff.default, dic: dic.default };
}

const BRITISH_SPELLING = ["en-GB", "en-AU", "en-NZ"];

/** By the language of the system. */
export const detectLocale = (): string =>
  BRITISH_SPELLING.includes(navigator.language) ? "en-GB" : "en-US";
