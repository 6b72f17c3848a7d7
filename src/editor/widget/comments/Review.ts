import type { Node } from "prosemirror-model";
import { TextSelection, type Transaction } from "prosemirror-state";
import { Transform } from "prosemirror-transform";
import { createRef } from "react";
import { anyFields } from "../../../model/definedFields";
import type { Comment, Document } from "../../../model/document";
import { formattingEquals } from "../../../model/formattingEquals";
import { getSelectedText } from "../../schema/input/getSelectedText";
import { acceptChange, rejectChange } from "../../state/changes/resolveChange";
import { Subscribable } from "../../state/history/Subscribable";
import type { OpenDocument } from "../OpenDocument";
import { changeAnchors, dropPending, markPending, submitPending } from "./anchors";
import { nameChange, nameComment, rememberAnswers, restoreAnswers } from "./changeAnswers";
import { createComment } from "./createComment";
import { extractTrackedChanges, findAgain, type TrackedChangeEntry } from "./extractTrackedChanges";
import {
  findStrayComments,
  findUnmarkedComments,
  withoutLostComments,
} from "./findUnmarkedComments";
import { hasRoomForColumn } from "./reviewColumn";
import type { ReplyDraft } from "./sidebar/ReplySection";
import type { SettleChange } from "./sidebar/TrackedChangeCard";
import { findPendingPlace, findWordsAgain, type UnsentComment } from "./unsentComment";

interface ReviewState {
  /** Whether the comments of the file are there: only then can others be added. */
  readonly isReady: boolean;
  /** With the replies, in the order in which they were added. */
  readonly comments: readonly Comment[];
  /** Where the blocks begin to which comments belong that no text shows. */
  readonly unmarkedComments: ReadonlyMap<number, number>;
  readonly trackedChanges: readonly TrackedChangeEntry[];
  readonly showCommentsSidebar: boolean;
  readonly isAddingComment: boolean;
  /** Pixels from the top of the pages, like all heights here. */
  readonly addCommentYPosition: number | null;
  /** What the author has written in its box. */
  readonly newComment: string;
  readonly replyDraft: ReplyDraft | null;
  /** What the author is making a story object of; null while he is not. */
  readonly newObject: NewObject | null;
}

interface NewObject {
  /** Another one each time that the card is opened. */
  readonly id: number;
  readonly name: string;
  readonly yPosition: number | null;
}

/** Long enough to swallow what belongs to one change. */
const EXTRACTION_DELAY_MS = 200;

/** The comments and tracked changes of the open document, and what the author does with them. */
export class Review extends Subscribable<ReviewState> {
  /** The root element of the pages. */
  readonly editorContainerRef = createRef<HTMLDivElement>();
  /** As they came from the file, which keeps them as they are until something changes. */
  private taken: readonly Comment[] | undefined;
  private strayIds: readonly number[] = [];
  private readonly deletedIds = new Set<number>();
  private hasExtracted = false;
  private objectCount = 0;

  constructor(private readonly openDocument: OpenDocument) {
    super({
      isReady: false,
      comments: [],
      unmarkedComments: new Map(),
      trackedChanges: [],
      showCommentsSidebar: false,
      isAddingComment: false,
      addCommentYPosition: null,
      newComment: "",
      replyDraft: null,
      newObject: null,
    });
  }

  /** To be called after each new version of the document. Gives back the function that ends the wait. */
  follow = () => {
    if (this.openDocument.isWhole && !this.snapshot.isReady) this.takeComments();
    else if (this.snapshot.isAddingComment) this.keepUnsent(); // its words may have moved
    const timer = setTimeout(() => {
      this.extractTrackedChanges();
      if (!this.hasExtracted && this.snapshot.trackedChanges.length > 0) this.offerSidebar();
      this.hasExtracted = this.openDocument.isWhole;
    }, EXTRACTION_DELAY_MS);
    return () => clearTimeout(timer);
  };

  toggleSidebar = () => {
    const isUsed = document.activeElement?.closest(".docx-comments-sidebar");
    this.update({ showCommentsSidebar: !this.snapshot.showCommentsSidebar });
    if (isUsed) this.openDocument.focusActiveEditor();
  };

  // What the author does beside the selected text.

  startComment = () => {
    const { openDocument } = this;
    const view = openDocument.getBodyView();
    const { floatingCommentBtn } = openDocument.selection.getSnapshot();
    if (!view || view.state.selection.empty) return;
    const tr = markPending(view.state);
    const end = tr.doc.resolve(tr.selection.to);
    this.changeText(tr.setSelection(TextSelection.near(end, -1)));
    this.update({
      isAddingComment: true,
      addCommentYPosition: floatingCommentBtn?.top ?? null,
      showCommentsSidebar: true,
    });
    openDocument.selection.hideButtons();
  };

  startObject = () => {
    const { selection } = this.openDocument;
    const state = this.openDocument.getBodyView()?.state;
    this.update({
      newObject: {
        id: ++this.objectCount,
        name: state ? getSelectedText(state).trim() : "",
        yPosition: selection.getSnapshot().floatingCommentBtn?.top ?? null,
      },
      showCommentsSidebar: true,
    });
    selection.hideButtons();
  };

  /** Unless the author has opened another one by now. */
  closeObject = (id: number) => {
    const { newObject, showCommentsSidebar, comments } = this.snapshot;
    if (newObject?.id !== id) return;
    this.update({
      newObject: null,
      showCommentsSidebar: showCommentsSidebar && comments.length > 0,
    });
    const { pagedEditor, selection } = this.openDocument;
    // The next words would take the place of the selected ones.
    pagedEditor?.setSelection(selection.lastSelection?.to ?? 0);
    this.openDocument.focusActiveEditor();
  };

  // What the author does in the sidebar.

  writeComment = (newComment: string) => {
    this.update({ newComment });
    this.keepUnsent();
  };

  addComment = (text: string) => {
    const comment = createComment(text, this.author);
    this.endComment();
    this.changeComments([...this.snapshot.comments, comment]);
    const state = this.openDocument.getBodyView()?.state;
    if (state) this.changeText(submitPending(state.tr, comment.id));
  };

  cancelComment = () => {
    this.changeAnchors(this.finalIdOf);
    this.endComment();
    const { showCommentsSidebar, comments, trackedChanges } = this.snapshot;
    this.update({
      showCommentsSidebar: showCommentsSidebar && comments.length + trackedChanges.length > 0,
    });
    this.openDocument.focusActiveEditor();
  };

  writeReply = (replyDraft: ReplyDraft | null) => {
    this.update({ replyDraft });
    this.keepUnsent();
  };

  reply = (parentId: number, text: string) =>
    this.changeComments([
      ...this.snapshot.comments,
      createComment(text, this.author, { parentId }),
    ]);

  replyToChange = (parentId: number, text: string) => {
    const reply = createComment(text, this.author, { parentId, answersChange: true });
    this.changeComments([...this.snapshot.comments, reply]);
  };

  resolveComment = (id: number) => {
    this.changeComments(
      this.snapshot.comments.map((comment) =>
        comment.id === id ? { ...comment, done: true } : comment,
      ),
    );
    this.openDocument.focusActiveEditor();
  };

  deleteComment = (id: number) => {
    const isGone = (comment: Comment) =>
      comment.id === id || (comment.parentId === id && !comment.answersChange);
    const { comments } = this.snapshot;
    for (const comment of comments.filter(isGone)) this.deletedIds.add(comment.id);
    this.changeComments(comments.filter((comment) => !isGone(comment)));
    this.changeAnchors((commentId) => (this.deletedIds.has(commentId) ? null : commentId));
    this.openDocument.focusActiveEditor();
  };

  acceptChange: SettleChange = (...change) => this.settleChange(change, acceptChange);
  rejectChange: SettleChange = (...change) => this.settleChange(change, rejectChange);

  // For a save.

  /** The text without the marks of comments that are not there: still being written, or deleted. */
  getTextToSave(): Node | undefined {
    const doc = this.openDocument.getBodyView()?.state.doc;
    return doc && changeAnchors(new Transform(doc), this.finalIdOf).doc;
  }

  addCommentsTo(document: Document): Document {
    const { isReady, comments, trackedChanges } = this.snapshot;
    const doc = this.openDocument.getBodyView()?.state.doc;
    if (!isReady || !doc) return document;
    rememberAnswers(comments, trackedChanges);
    const { strayIds } = this;
    const blocks = document.package.document.content;
    // Here they stay, since Undo may bring their text back.
    return this.withComments(document, withoutLostComments(comments, { doc, blocks, strayIds }));
  }

  private finalIdOf = (id: number) => {
    const sent = dropPending(id);
    return sent !== null && this.deletedIds.has(sent) ? null : sent;
  };

  private withComments(document: Document, comments = this.snapshot.comments): Document {
    if (comments === this.taken) return document;
    const body = { ...document.package.document, comments };
    return { ...document, package: { ...document.package, document: body } };
  }

  private endComment(): void {
    this.update({ isAddingComment: false, addCommentYPosition: null, newComment: "" });
    this.keepUnsent();
  }

  private keepUnsent(): void {
    const { newComment, replyDraft } = this.snapshot;
    const doc = this.openDocument.getBodyView()?.state.doc;
    const answered = replyDraft && this.nameAnswered(replyDraft.parentId);
    const unsent = anyFields<UnsentComment>({
      comment:
        doc && newComment.trim() ? { text: newComment, place: findPendingPlace(doc) } : undefined,
      reply: answered && replyDraft.text.trim() ? { text: replyDraft.text, answered } : undefined,
    });
    this.openDocument.props.unsentComments?.keep(unsent ?? null);
  }

  private nameAnswered(id: number): string | undefined {
    const { comments, trackedChanges } = this.snapshot;
    const comment = comments.find((one) => one.id === id);
    const change = trackedChanges.find(({ revisionId }) => revisionId === id);
    return comment ? nameComment(comment) : change && nameChange(change);
  }

  /** Puts back into its box what was not sent before the book was closed. */
  private async takeUnsent(): Promise<void> {
    const unsent = await this.openDocument.props.unsentComments?.find();
    const state = this.openDocument.getBodyView()?.state;
    const { comments, trackedChanges, isAddingComment, replyDraft } = this.snapshot;
    if (!unsent || !state || isAddingComment || replyDraft) return;
    const { comment, reply } = unsent;
    if (comment) {
      const place = comment.place && findWordsAgain(state.doc, comment.place);
      if (place) {
        const selection = TextSelection.create(state.doc, place.from, place.to);
        this.changeText(markPending({ tr: state.tr, selection, schema: state.schema }));
      }
      this.update({ isAddingComment: true, newComment: comment.text });
    }
    if (reply) {
      const ids = [...comments.map(({ id }) => id), ...trackedChanges.map((one) => one.revisionId)];
      const parentId = ids.find((id) => this.nameAnswered(id) === reply.answered);
      if (parentId !== undefined) this.update({ replyDraft: { parentId, text: reply.text } });
    }
    this.offerSidebar();
  }

  private takeComments(): void {
    const { comments = [], content } = this.openDocument.getDocument().package.document;
    this.strayIds = findStrayComments(comments, content);
    this.extractTrackedChanges(); // some comments answer them
    this.taken = restoreAnswers(comments, this.snapshot.trackedChanges);
    this.update({ isReady: true, comments: this.taken });
    if (comments.some(({ done }) => !done)) this.offerSidebar();
    void this.takeUnsent();
  }

  /** In a narrow window it would cover the text, and waits behind its button. */
  private offerSidebar(): void {
    if (hasRoomForColumn(this.openDocument)) this.update({ showCommentsSidebar: true });
  }

  private extractTrackedChanges(): void {
    const doc = this.openDocument.getBodyView()?.state.doc;
    if (!doc) return;
    const before = this.snapshot;
    const trackedChanges = extractTrackedChanges(doc);
    const { comments = [] } = this.openDocument.getDocument().package.document;
    // Most books have none, and there are thousands of blocks to look for them.
    const unmarkedComments = new Map(
      comments.length > 0 ? findUnmarkedComments(doc, this.strayIds) : [],
    );
    const isSame =
      formattingEquals(trackedChanges, before.trackedChanges) &&
      formattingEquals([...unmarkedComments], [...before.unmarkedComments]);
    if (!isSame) this.update({ trackedChanges, unmarkedComments });
  }

  private settleChange(
    [from, to, type]: Parameters<SettleChange>,
    settle: typeof acceptChange,
  ): void {
    const view = this.openDocument.getBodyView();
    const listed = this.snapshot.trackedChanges;
    const entry = listed.find(
      (change) => change.from === from && change.to === to && change.type === type,
    );
    if (!view || !entry || this.openDocument.props.readOnly) return;
    // The author may have typed since the list was made.
    const current = findAgain(entry, listed, extractTrackedChanges(view.state.doc));
    if (current) settle(current.from, current.to, current.type)(view.state, view.dispatch, view);
    this.extractTrackedChanges();
    this.openDocument.focusActiveEditor();
  }

  private get author(): string {
    return this.openDocument.props.author ?? "User";
  }

  /** To be called before their marks change: else the host takes it for a change of the text alone. */
  private changeComments(comments: readonly Comment[]): void {
    this.update({ comments });
    // The text is the same, and yet there is something to save.
    this.openDocument.props.onChange?.(this.withComments(this.openDocument.getDocument()));
    this.openDocument.focusActiveEditor();
  }

  private changeAnchors(changeId: Parameters<typeof changeAnchors>[1]): void {
    const view = this.openDocument.getBodyView();
    if (view) this.changeText(changeAnchors(view.state.tr, changeId));
  }

  /** Undo is for the words: it neither brings back an anchor nor takes one away. */
  private changeText(tr: Transaction): void {
    if (tr.docChanged) this.openDocument.getBodyView()?.dispatch(tr.setMeta("addToHistory", false));
  }

  private update(changes: Partial<ReviewState>): void {
    this.setSnapshot({ ...this.snapshot, ...changes });
  }
}
