/*
 * Draws the card for an entity mentioned in the text: a header with its name, its type and, where
 * known, its picture, age and sex, then the details, then the number of mentions. It holds no
 * state of its own; the contents come from the props, while `WordCard` does the placing and the
 * dismissing. The close button and `WordCard` share one `onClose`, so the card goes when the
 * parent stops rendering it.
 */
import "./EntityPopover.css";
import { MessageCircle, X } from "lucide-react";
import type { RenderedDomContext } from "../../editor/paged/geometry/RenderedDomContext";
import { Badge } from "../../ui/Badge";
import { IconButton } from "../../ui/IconButton";
import type { AnalysisEntity } from "../analysis/AnalysisEntity";
import type { EntityMatch } from "../entities/findEntities";
import { EntityDetails } from "./EntityDetails";
import { getTypeConfig } from "./entityTypeConfig";
import { WordCard } from "./WordCard";

interface EntityPopoverProps {
  /**
   * Serves only as the range beside which the card stands; what the card says comes from `entity`.
   */
  selectedMatch: EntityMatch;
  entity: AnalysisEntity;
  renderedDomContext: RenderedDomContext;
  onClose: () => void;
}

/** What the book's analysis knows of somebody or something that the author has clicked. */
export function EntityPopover(props: EntityPopoverProps) {
  const { selectedMatch, entity, renderedDomContext, onClose } = props;
  // A missing count becomes 0, and for 0 the footer is left out.
  const { canonicalName, avatarUrl, character, mentionCount = 0 } = entity;
  const { label, color } = getTypeConfig(entity.type);
  return (
    <WordCard
      label={canonicalName}
      range={selectedMatch}
      context={renderedDomContext}
      onClose={onClose}
      className="entity-card"
    >
      <header>
        {avatarUrl && <img src={avatarUrl} alt="" />}
        <div>
          <h4 title={canonicalName}>{canonicalName}</h4>
          <Badge color={color}>{label}</Badge>
          {character?.age && <small>{character.age}</small>}
          {character?.sex && <small>{character.sex}</small>}
        </div>
        <IconButton label="Close" onClick={onClose}>
          <X size={16} />
        </IconButton>
      </header>
      {/* Another entity starts with its own description folded. */}
      <EntityDetails key={entity.id} entity={entity} />
      {mentionCount > 0 && (
        <footer>
          <MessageCircle size={14} />
          {mentionCount} mentions in this manuscript
        </footer>
      )}
    </WordCard>
  );
}
