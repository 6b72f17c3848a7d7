/*
 * Asks for the target, text and tooltip of a link, for a new link as well as an existing one. All
 * inputs live in one record of fields, in which `linkType` decides whether the address or the
 * bookmark counts. An address is checked when its field loses focus and again on submit; typing
 * clears the message. On submit the fields are reduced to the data of the link, with just one kind
 * of target.
 */
import "./HyperlinkDialog.css";
import { type CSSProperties, useEffect, useRef } from "react";
import { Button } from "../../../ui/Button";
import { cn } from "../../../ui/cn";
import { Dialog } from "../../../ui/Dialog";
import { SelectField } from "../../../ui/select/SelectField";
import { Tabs } from "../../../ui/Tabs";
import { TextField } from "../../../ui/TextField";
import { isValidUrl, normalizeUrl } from "./linkAddress";
import { useDialogFields } from "./useDialogFields";

/** A link leads to an address or to a bookmark of the same document. */
export interface HyperlinkData {
  /**
   * The dialog hands over either `url` or `bookmark`, never both.
   */
  url?: string;
  bookmark?: string;
  displayText?: string;
  tooltip?: string;
}

interface HyperlinkDialogProps {
  isOpen: boolean;
  onClose: () => void;
  /** It is left to the owner to close the dialog then. */
  onSubmit: (link: HyperlinkData) => void;
  /**
   * The button for removal appears only if this is given and `isEditing` is set.
   */
  onRemove?: () => void;
  initialData?: HyperlinkData;
  /**
   * Fills the display text of a new link; ignored when there is `initialData`.
   */
  selectedText?: string;
  isEditing?: boolean;
  /**
   * Without bookmarks the tabs are left out and the target field stands alone.
   */
  bookmarks?: readonly { name: string; label?: string }[];
  className?: string;
  style?: CSSProperties;
}

/**
 * Unmounts the inner component on closing, so its hooks and the focus effect run anew at the next
 * opening.
 */
export const HyperlinkDialog = ({ isOpen, ...props }: HyperlinkDialogProps) =>
  isOpen && <OpenDialog {...props} />;

/**
 * Ties the title's element to the dialog's `aria-labelledby`; both must use the same id.
 */
const TITLE_ID = "hyperlink-dialog-title";

/**
 * The values double as the ends of the input ids, "hyperlink-url" and "hyperlink-bookmark", by
 * which the focus effect finds its field.
 */
const LINK_TYPES = [
  { value: "url", label: "Web Address" },
  { value: "bookmark", label: "Bookmark" },
] as const;

function OpenDialog(props: Omit<HyperlinkDialogProps, "isOpen">) {
  const { onClose, onSubmit, onRemove, isEditing, bookmarks = [] } = props;
  const [fields, change] = useLinkFields(props);
  const { linkType, url, bookmark, urlError } = fields;
  const target = useRef<HTMLDivElement>(null);
  // Puts the focus in the target field on opening and after each change of tab. It looks the field
  // up by id within `target`, because another field is rendered for each link type.
  useEffect(() => {
    target.current?.querySelector<HTMLElement>(`#hyperlink-${linkType}`)?.focus();
  }, [linkType]);

  // Serves both the button and the dialog's own `onSubmit`, so it checks everything itself and
  // does not count on the button being disabled.
  const submit = () => {
    // False for a bookmark, "" for a valid address, otherwise the message to show. Without a
    // problem, a bookmark must still have been chosen, or nothing happens.
    const problem = linkType === "url" && (url.trim() ? checkUrl(url) : "URL is required");
    if (problem) change({ urlError: problem });
    else if (linkType === "url" || bookmark) onSubmit(toHyperlinkData(fields));
  };
  // `urlError` is empty while one types, so a malformed address can leave the button enabled;
  // `submit` then finds the problem. Leaving a blank address field shows no error, but the button
  // stays disabled.
  const canSubmit = linkType === "url" ? url.trim() !== "" && !urlError : bookmark !== "";
  const targetField =
    linkType === "url" ? (
      <TextField
        id="hyperlink-url"
        label="URL"
        placeholder="https://example.com"
        hint={<span id="url-hint">Enter a web address, email (mailto:), or phone (tel:)</span>}
        error={urlError && <span id="url-error">{urlError}</span>}
        value={url}
        onChange={(event) => change({ url: event.target.value, urlError: "" })}
        onBlur={() => change({ urlError: url.trim() && checkUrl(url) })}
      />
    ) : (
      <SelectField
        id="hyperlink-bookmark"
        label="Bookmark"
        options={[
          { value: "", label: "Select a bookmark..." },
          ...bookmarks.map(({ name, label }) => ({ value: name, label: label ?? name })),
        ]}
        value={bookmark}
        onChange={(chosen) => change({ bookmark: chosen })}
      />
    );
  return (
    <Dialog
      title={<span id={TITLE_ID}>{isEditing ? "Edit Hyperlink" : "Insert Hyperlink"}</span>}
      aria-labelledby={TITLE_ID}
      className={cn("docx-hyperlink-dialog", props.className)}
      style={props.style}
      closeLabel="Close dialog"
      onClose={onClose}
      onSubmit={submit}
      actions={
        <>
          {isEditing && onRemove && (
            <Button variant="ghost" className="docx-hyperlink-dialog-remove" onClick={onRemove}>
              Remove Link
            </Button>
          )}
          <Button variant="ghost" onClick={onClose}>
            Cancel
          </Button>
          <Button variant="filled" disabled={!canSubmit} onClick={submit}>
            {isEditing ? "Update" : "Insert"}
          </Button>
        </>
      }
    >
      <div ref={target}>
        {bookmarks.length > 0 ? (
          <Tabs
            label="Link to"
            tabs={LINK_TYPES}
            value={linkType}
            onChange={(chosen) => change({ linkType: chosen })}
          >
            {targetField}
          </Tabs>
        ) : (
          targetField
        )}
      </div>
      <TextField
        id="hyperlink-display-text"
        label="Display Text"
        placeholder="Text to display (optional)"
        hint="Leave empty to use the selected text"
        value={fields.displayText}
        onChange={(event) => change({ displayText: event.target.value })}
      />
      <TextField
        id="hyperlink-tooltip"
        label="Tooltip (optional)"
        placeholder="Text shown on hover"
        value={fields.tooltip}
        onChange={(event) => change({ tooltip: event.target.value })}
      />
    </Dialog>
  );
}

/**
 * Every field is a string here, with "" for what the link lacks, so the inputs always have a
 * value.
 */
interface LinkFields extends Required<HyperlinkData> {
  linkType: (typeof LINK_TYPES)[number]["value"];
  /** What is wrong with the address, or "". */
  urlError: string;
}

const useLinkFields = ({ initialData, selectedText = "" }: Partial<HyperlinkDialogProps>) =>
  useDialogFields<LinkFields>([initialData, selectedText], () => {
    // The selected text counts only if there is no link yet. An existing link without a display
    // text starts with an empty field, even if text is selected.
    const {
      url = "",
      bookmark = "",
      displayText = "",
      tooltip = "",
    } = initialData ?? {
      displayText: selectedText,
    };
    // A bookmark decides the tab, even if the link has an address too.
    const linkType = bookmark ? "bookmark" : "url";
    return { linkType, url, bookmark, displayText, tooltip, urlError: "" };
  });

/**
 * Gives "" for a valid address, which is also how `urlError` says that nothing is wrong.
 */
const checkUrl = (url: string) => (isValidUrl(url) ? "" : "Please enter a valid URL");

/**
 * A display text or tooltip of nothing but blanks is left out of the result: "  " trims to "", and
 * spreading that adds no key. What was typed for the other link type is dropped as well.
 */
function toHyperlinkData(fields: LinkFields): HyperlinkData {
  const displayText = fields.displayText.trim();
  const tooltip = fields.tooltip.trim();
  return {
    ...(displayText && { displayText }),
    ...(tooltip && { tooltip }),
    ...(fields.linkType === "url"
      ? { url: normalizeUrl(fields.url) }
      : { bookmark: fields.bookmark }),
  };
}
