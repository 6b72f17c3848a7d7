/*
 * Renders the body of an entity's card: description, personality, tastes, connections and other
 * names. Each part appears only when there is something to put in it, and long lists are cut, with
 * `More` telling how many entries are left. Most of it comes straight from the entity, but the
 * connections may come from the story pages instead, which `useRelationships` decides.
 */
import { type ReactNode, useState } from "react";
import { Badge } from "../../ui/Badge";
import { cn } from "../../ui/cn";
import { LinkButton } from "../../ui/LinkButton";
import { useAnalysisData } from "../analysis/AnalysisData";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import { useStoryPages } from "../storyPages/useStoryPages";

/** A longer description is folded. */
const MAX_DESCRIPTION_LENGTH = 150;
const MAX_TASTES = 4;
const MAX_CONNECTIONS = 5;

/** Only what the analysis has found. */
export function EntityDetails({ entity }: { entity: AnalysisEntity }) {
  const { character, detail, aliases } = entity;
  // An entity need not have a character, nor a character these parts. The empty defaults here and
  // below let the markup ask for lengths without further checks.
  const { personality, trivia } = character ?? {};
  const relationships = useRelationships(entity);
  const { traits = [], interests = [], mbti, alignment } = personality ?? {};
  const { likes = [], dislikes = [] } = trivia ?? {};
  // The first text that is not empty wins; `||` passes over an empty summary where `??` would stop
  // at it.
  const description = entity.summary || character?.summary || detail?.description;
  return (
    <div className="entity-card__body">
      {description && <Description text={description} />}
      {traits.length > 0 && (
        <Section caption="Personality Traits">
          <Chips texts={traits} color="var(--doc-character)" />
        </Section>
      )}
      {(mbti || alignment) && (
        <div className="entity-card__columns">
          {mbti && <Section caption="MBTI">{mbti}</Section>}
          {alignment && <Section caption="Alignment">{alignment}</Section>}
        </div>
      )}
      {interests.length > 0 && (
        <Section caption="Interests">
          <Chips texts={interests} color="var(--doc-location)" />
        </Section>
      )}
      {(likes.length > 0 || dislikes.length > 0) && (
        <div className="entity-card__columns">
          {likes.length > 0 && <Tastes caption="Likes" texts={likes} />}
          {dislikes.length > 0 && <Tastes caption="Dislikes" texts={dislikes} />}
        </div>
      )}
      {relationships.length > 0 && (
        <Section caption="Connections">
          <ul>
            {relationships.slice(0, MAX_CONNECTIONS).map(({ targetName, type }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two people can have two connections.
              <li key={index}>
                {targetName} {typeof type === "string" && <em>{type}</em>}
              </li>
            ))}
            <More count={relationships.length - MAX_CONNECTIONS} what=" connections" />
          </ul>
        </Section>
      )}
      {aliases.length > 0 && (
        <Section caption="Also known as">
          <span className="entity-card__names">{aliases.join(", ")}</span>
        </Section>
      )}
    </div>
  );
}

/**
 * Takes the connections from the story pages when the world map is told by them, otherwise from
 * the character. Pages that are undefined leave the character's own connections in place, whereas
 * null counts as an answer and gives an empty list. The pages are asked by the id of the graph
 * node, or by that of the entity if it has no node.
 */
function useRelationships({ id, graphNode, character }: AnalysisEntity) {
  const onPages = useStoryPages();
  const isToldByPages = useAnalysisData().analysisData?.worldMap?.isToldByPages;
  return (
    (isToldByPages && onPages !== undefined
      ? onPages?.relationships.get(graphNode?.id ?? id)
      : character?.relationships) ?? []
  );
}

/**
 * The button depends on the length alone: 150 characters get none, 151 do. The folding class is
 * set on short texts as well until the text is expanded.
 */
function Description({ text }: { text: string }) {
  const [isExpanded, setExpanded] = useState(false);
  return (
    <div>
      <p className={cn(!isExpanded && "entity-card__folded")}>{text}</p>
      {text.length > MAX_DESCRIPTION_LENGTH && (
        <LinkButton onClick={() => setExpanded(!isExpanded)}>
          {isExpanded ? "Show less" : "Show more"}
        </LinkButton>
      )}
    </div>
  );
}

const Section = ({ caption, children }: { caption: string; children: ReactNode }) => (
  <section>
    <h5 className="ui-caps">{caption}</h5>
    {children}
  </section>
);

/**
 * The text is also the key, and keys must differ among siblings, so a repeated text is shown once.
 */
const Chips = ({ texts, color }: { texts: readonly string[]; color: string }) => (
  <div className="entity-card__chips">
    {[...new Set(texts)].map((text) => (
      <Badge key={text} color={color}>
        {text}
      </Badge>
    ))}
  </div>
);

/**
 * Repeated texts stay and count here, which is why the keys are indexes. Six likes give four lines
 * and "+2 more".
 */
const Tastes = ({ caption, texts }: { caption: string; texts: readonly string[] }) => (
  <Section caption={caption}>
    <ul>
      {texts.slice(0, MAX_TASTES).map((text, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: an analysis can say a thing twice.
        <li key={index}>{text}</li>
      ))}
      <More count={texts.length - MAX_TASTES} />
    </ul>
  </Section>
);

/**
 * Callers pass the length minus the limit without checking it: three tastes give -1, and zero or
 * less shows nothing.
 */
const More = ({ count, what = "" }: { count: number; what?: string }) =>
  count > 0 && (
    <li className="entity-card__more">
      +{count} more{what}
    </li>
  );
