import { isLowerCase } from "../overlays/text/wholeWords";

// What a name can begin with that is no name itself, in the languages most novels are written in.
const NO_FIRST_NAMES = new Set(
  `the der die das den dem des ein eine einen einem einer les une los las una unos unas gli het een uma
  old young little big great poor dear saint
  mrs miss sir lady lord dame doctor captain colonel general major lieutenant sergeant admiral
  commander corporal inspector detective constable officer agent professor prof president senator
  judge king queen prince princess duke duchess count countess baron baroness emperor empress father
  mother brother sister uncle aunt auntie cousin grandpa grandma grandfather grandmother reverend rev
  pastor bishop abbot squire master mistress madam madame mme mademoiselle mlle monsieur maître docteur
  herr frau fräulein doktor graf gräfin könig königin prinz prinzessin herzog onkel tante
  señor señora señorita don doña signor signora signorina mevrouw meneer senhor senhora`.split(
    /\s+/,
  ),
);

/** The names that the text is searched for, the longest first. `firstName` is null for places and things. */
export function buildMatchPatterns(
  canonicalName: string,
  aliases: readonly string[],
  firstName: string | null = getFirstName(canonicalName),
): string[] {
  const names = [canonicalName, ...aliases.map((alias) => alias.trim()), firstName ?? ""];
  return [...new Set(names.filter(Boolean))].sort((a, b) => b.length - a.length);
}

/** "Anna" of "Anna Karenina"; null for a name of one word, and where an article or a title leads. */
export function getFirstName(name: string): string | null {
  const [first = "", ...others] = name.trim().split(/\s+/);
  const isName = first.length >= 3 && !isLowerCase(first) && !first.endsWith(".");
  return others.length > 0 && isName && !NO_FIRST_NAMES.has(first.toLowerCase()) ? first : null;
}
