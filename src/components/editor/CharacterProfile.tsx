/*
 * Renders the profile of one character as an article of titled sections, from details that have
 * already been read into plain texts and lists. The components here hold no state:
 * CharacterProfile takes the details apart and hands the pieces down to small wrappers for
 * sections, facts, rows and chips. An empty text or list stands for "not known", and the part that
 * receives it decides whether to leave the value out or to show a fixed phrase such as "None
 * known". The book is passed along solely for the mentions, which step in when the analysis has
 * next to nothing to tell.
 */
import {
  Brain,
  Calendar,
  Hash,
  type LucideIcon,
  Sparkles,
  ThumbsDown,
  ThumbsUp,
  TriangleAlert,
  User,
  Utensils,
} from "lucide-react";
import type { ReactNode } from "react";
import type { BookRecord } from "../../services/records/bookRecord";
import { Badge } from "../../ui/Badge";
import { CharacterMentions } from "./CharacterMentions";
import type { CharacterDetails } from "./characterDetails";

interface CharacterProfileProps {
  character: CharacterDetails;
  book: BookRecord;
}

/** What the analysis knows of a character. */
export function CharacterProfile({ character, book }: CharacterProfileProps) {
  const { name, age, sex, nationality, description, summary, personality, trivia } = character;
  const { role, significance, traits, relationships } = character;
  // One filled text among these is enough to make the character known. The traits are the
  // top-level ones, not personality.traits, and age or sex don't count: with age "40" and the rest
  // empty this is true, and the mentions are shown next to the facts.
  const isUnknown = ![description, role, summary, significance, ...traits].some(Boolean);
  return (
    <article className="character-profile">
      <h2>{name}</h2>
      <Chips texts={[age, sex, nationality].filter(Boolean)} />

      <Section title="Details" icon={User}>
        {description && <p>{description}</p>}
        {isUnknown && <CharacterMentions name={name} book={book} />}
        <Facts character={character} />
      </Section>

      <Section title="Trivia & Tastes" icon={Sparkles}>
        <h4>Hobbies &amp; Interests</h4>
        <Chips texts={personality.interests} none="No specific hobbies found." />
        <div className="character-profile__columns">
          <Taste title="Likes" icon={ThumbsUp} texts={trivia.likes} />
          <Taste title="Dislikes" icon={ThumbsDown} texts={trivia.dislikes} />
          {trivia.favoriteFoods.length > 0 && (
            <Fact label="Fave Foods" icon={Utensils}>
              {trivia.favoriteFoods.join(", ")}
            </Fact>
          )}
          <Fact label="Allergies" icon={TriangleAlert}>
            {trivia.allergies.join(", ") || "None known"}
          </Fact>
        </div>
      </Section>

      <Section title="Psychology" icon={Brain}>
        <dl>
          {personality.iqLevel && <Row label="IQ Level">{personality.iqLevel}</Row>}
          <Row label="Alignment">{personality.alignment || "Neutral"}</Row>
          {personality.mbti && <Row label="MBTI">{personality.mbti}</Row>}
        </dl>
        <h4>Personality Traits</h4>
        <Chips texts={personality.traits} none="None found" />
      </Section>

      {summary && <blockquote>"{summary}"</blockquote>}

      <Section title="Connections" icon={Hash}>
        {relationships.length ? (
          <ul className="character-profile__connections">
            {relationships.map(({ targetName, type, description: told }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two may be alike, and none ever moves.
              <li key={index}>
                <b>{targetName}</b> <small>{type}</small>
                {told && <p>{told}</p>}
              </li>
            ))}
          </ul>
        ) : (
          <p>No connections found.</p>
        )}
      </Section>
    </article>
  );
}

interface TitledProps {
  title: string;
  icon: LucideIcon;
  children: ReactNode;
}

/**
 * The icon is renamed to a capital letter because JSX takes a lowercase tag for an HTML element.
 * It is hidden from screen readers, since the title beside it already says what the section is.
 */
const Section = ({ title, icon: Icon, children }: TitledProps) => (
  <section>
    <h3>
      <Icon size={14} aria-hidden="true" />
      {title}
    </h3>
    {children}
  </section>
);

function Facts({ character }: { character: CharacterDetails }) {
  const { dateOfBirth, ethnicity, appearance, personality } = character;
  // The order here is the order on the page. The labels double as React keys below, so they have
  // to differ from one another.
  const facts: { label: string; value: string; icon?: LucideIcon; isWide?: boolean }[] = [
    { label: "Date of Birth", value: dateOfBirth, icon: Calendar },
    { label: "Ethnicity", value: ethnicity },
    { label: "Height", value: appearance.height },
    { label: "Weight", value: appearance.weight },
    { label: "Hair", value: appearance.hair },
    { label: "Orientation", value: personality.orientation },
    { label: "Fashion Style", value: appearance.style, isWide: true },
    // Some analyses describe it in one text.
    { label: "Appearance", value: appearance.text, isWide: true },
  ];
  // Unknown facts drop out before anything is rendered. If none is left the component gives null,
  // so that no empty columns box remains under the description.
  const known = facts.filter(({ value }) => value);
  if (!known.length) return null;
  return (
    <div className="character-profile__columns">
      {known.map(({ value, ...fact }) => (
        <Fact key={fact.label} {...fact}>
          {value}
        </Fact>
      ))}
    </div>
  );
}

interface FactProps {
  label: string;
  icon?: LucideIcon;
  isWide?: boolean;
  children: ReactNode;
}

/**
 * React writes a boolean on a data attribute as text, so data-wide is there as "true" or "false"
 * in both cases. A style has to match the value, not the mere presence of the attribute.
 */
const Fact = ({ label, icon: Icon, isWide = false, children }: FactProps) => (
  <div data-wide={isWide}>
    <h4>
      {Icon && <Icon size={12} aria-hidden="true" />}
      {label}
    </h4>
    {children}
  </div>
);

/**
 * An empty list is swapped for a list of one phrase, so that both cases run through the same
 * markup.
 */
const Taste = ({ title, icon, texts }: { title: string; icon: LucideIcon; texts: string[] }) => (
  <Fact label={title} icon={icon}>
    <ul>
      {(texts.length ? texts : ["None mentioned"]).map((text) => (
        <li key={text}>{text}</li>
      ))}
    </ul>
  </Fact>
);

/**
 * Gives a dt and dd pair in a div, which HTML allows directly inside a dl, so the caller has to
 * supply that dl.
 */
const Row = ({ label, children }: { label: string; children: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>{children}</dd>
  </div>
);

function Chips({ texts, none }: { texts: string[]; none?: string }) {
  // An empty list has two outcomes. With `none` the phrase is shown; without it nothing is, as
  // under the name when age, sex and nationality are all empty.
  if (!texts.length) return none ? <p>{none}</p> : null;
  return (
    <p className="character-profile__chips">
      {texts.map((text) => (
        <Badge key={text}>{text}</Badge>
      ))}
    </p>
  );
}
