/*
 * Lists in types alone which requests a service takes, and derives from each name what a caller
 * must give and what comes back. A key is a method, one space and a path; its function type has
 * the body as parameter and the answer as result. The helpers at the end take keys apart, so that
 * `withRetries` can demand path values, body and credentials in that order from the name alone.
 * Nothing of this exists at run time: no answer is checked against its type, and a changed key
 * changes the address that is called.
 */
import type { ActivityEvent } from "./records/activityEvent";
import type { AiAssistRequest, AiAssistResult } from "./records/aiAssist";
import type { BatchJobStatus, BookStatus } from "./records/analysisStatus";
import type { BookRecord } from "./records/bookRecord";
import type { BookVersionEntry } from "./records/bookVersionEntry";
import type {
  CodexChatReply,
  CodexChatRequest,
  CodexSpeculativeEntry,
  CodexState,
} from "./records/codex";
import type { FeatureFlags } from "./records/featureFlags";
import type { Goal, NewGoal } from "./records/goal";
import type { ManuscriptAnalysis } from "./records/manuscriptAnalysis";
import type { UserProfile } from "./records/userProfile";
import type { UserSettingsUpdate } from "./records/userSettings";
import type { WritingProfile } from "./records/writingProfile";
import type { WritingSession } from "./records/writingSession";
import type { WorldMapCameraUpdate, WorldMapData } from "./worldMapData";

/**
 * All that the page asks of a service: what it sends, and what it is answered. An answer that nobody reads
 * is unknown, and a file comes as the response that brings it.
 */
export interface ServiceRequests extends OpenRequests, AuthorRequests, OnlineRequests {}

/** What can be asked before anybody has signed in. */
export interface OpenRequests {
  "GET /api/feature-flags": () => FeatureFlags;
  "POST /api/user/login-local": (body: { email: string; password: string }) => UserProfile;
  "POST /api/user/logout": () => unknown;
}

/** What a signed-in author can ask. */
export interface AuthorRequests {
  "GET /api/users/me": () => UserProfile;
  "POST /api/user/settings": (body: UserSettingsUpdate) => UserSettingsUpdate;
  "POST /api/user/feedback": (body: { rating: number; comment: string; app: string }) => unknown;

  "GET /api/books": () => BookRecord[];
  "POST /api/books": (form: BookForm) => BookRecord;
  "POST /api/books/new-version": (form: BookForm) => BookRecord;
  "GET /api/books/:bookId": () => BookRecord;
  "PUT /api/books/:bookId": (body: Partial<BookRecord>) => BookRecord;
  "DELETE /api/books/:bookId": () => unknown;
  "GET /api/books/:bookId/docx": () => Response;
  "GET /api/books/:bookId/export/pdf": () => Response;
  "PUT /api/books/:bookId/draft": (form: FormWith<"file" | "replaces" | "sender">) => KeptText;
  "DELETE /api/books/:bookId/draft": () => unknown;

  "GET /api/books/:bookId/versions": () => { versions: BookVersionEntry[] };
  "POST /api/books/:bookId/versions": (
    body: { label: string } | FormWith<"label" | "file">,
  ) => BookVersionEntry;
  "GET /api/books/:bookId/versions/:versionId/download": () => Response;
  "POST /api/books/:bookId/versions/:versionId/restore": () => KeptText;
  "POST /api/books/:bookId/versions/:versionId/promote": (
    body: Partial<Texts<"label" | "notes">>,
  ) => { book: BookRecord };
  "POST /api/books/:bookId/publish": (body: { label?: string }) => { book: BookRecord };

  "POST /api/books/:bookId/analyze-manuscript": (form: AnalysisForm) => ManuscriptAnalysis;
  "GET /api/books/:bookId/status": () => BookStatus;
  "POST /api/analyze-batch/start": (body: Texts<"criticId" | "bookId">) => { jobId: string };
  "GET /api/analyze-batch/status/:jobId": () => BatchJobStatus;

  "PATCH /api/books/:bookId/world-map": (body: WorldMapCameraUpdate) => { worldMap?: WorldMapData };
  "POST /api/books/:bookId/world-map/entity": (body: NewWorldMapEntity) => Partial<BookRecord>;
  "POST /api/books/:bookId/world-map/entity/merge": (
    body: Texts<"sourceEntityId" | "targetEntityId">,
  ) => unknown;
  "DELETE /api/books/:bookId/world-map/entity/:entityId": () => unknown;

  "POST /api/books/:bookId/ai-assist": (body: AiAssistRequest) => AiAssistResult;
  "GET /api/codex/:bookId": () => Partial<CodexState>;
  "POST /api/codex/:bookId": (body: CodexState) => unknown;
  "POST /api/codex/:bookId/chat": (body: CodexChatRequest) => CodexChatReply;
  "POST /api/codex/:bookId/speculative": (body: CodexSpeculativeEntry) => unknown;

  "GET /api/goals": () => Goal[];
  "POST /api/goals": (body: NewGoal) => Goal;
  "PATCH /api/goals/:goalId": (body: Partial<Goal>) => Goal;
  "DELETE /api/goals/:goalId": () => unknown;
  "DELETE /api/activity": () => unknown;
  "GET /api/activity?limit=:limit": () => ActivityEvent[];
  "POST /api/writing-intelligence/session": (body: WritingSession) => unknown;
  "PATCH /api/writing-intelligence/session/:sessionId": (body: Partial<WritingSession>) => unknown;
  "GET /api/writing-intelligence/sessions?limit=:limit": () => WritingSession[];
  "GET /api/writing-intelligence/profile": () => WritingProfile;
}

/** What only the online service offers. */
export interface OnlineRequests {
  "POST /api/user/clear-analysis": (body: { analysisType: string }) => unknown;
  "POST /api/user/reset-password": (body: Texts<"currentPassword" | "newPassword">) => unknown;
  "GET /api/user/token-usage": () => unknown;
  "POST /api/user/add-credits": (body: { amount: number }) => unknown;
  "POST /api/user/deduct-tokens": (
    body: { cost: number } & Texts<"operation" | "bookId" | "bookTitle">,
  ) => unknown;
  "POST /api/contact/feedback": (body: { feedback: string; userName?: string }) => unknown;
  "POST /api/user/beta-signup": (body: object) => unknown;
  "GET /api/user/verify-email?email=:email&token=:code": () => unknown;
  "POST /api/user/request-password-reset": (body: { email: string }) => unknown;
  "POST /api/user/reset-password-with-token": (
    body: Texts<"email" | "token" | "newPassword">,
  ) => unknown;

  "GET /api/books/:bookId/manuscript-text": () => unknown;
  "GET /api/books/:bookId/thumbnail": () => Response;
  "POST /api/books/:bookId/cover/generate": (body: Record<string, unknown>) => unknown;
  "POST /api/books/:bookId/cover/upload": (form: FormWith<"cover">) => unknown;
  "POST /api/books/:bookId/characters/:characterId/avatar": (body: { noText: boolean }) => unknown;

  "POST /api/analyze-batch": (form: FormWith<"manuscript" | "criticId" | "bookId">) => unknown;
  "GET /api/analyze-batch/result/:jobId": () => unknown;
  "POST /api/analyze-batch-resume": (body: { bookId: string }) => unknown;
  "POST /api/analyze-genre": (form: FormWith<"manuscript" | "bookId">) => { genre?: string };
  "POST /api/analyze-pdf": (form: FormWith<"manuscript" | "bookId">) => unknown;
  "POST /api/books/:bookId/analysis": (body: Partial<BookRecord>) => BookRecord;
  "DELETE /api/manuscripts/:bookId/analysis": () => unknown;
  "DELETE /api/manuscripts/:bookId/analysis/advanced": () => unknown;
  "POST /api/books/:bookId/chat-critic": (body: { message: string; criticId: string }) => unknown;
  "GET /api/books/:bookId/conversation/:criticId": () => unknown;
  "DELETE /api/books/:bookId/conversation/:criticId": () => unknown;
  "POST /api/books/:bookId/publishing-checks": (body: { dimensions: unknown }) => unknown;
  "GET /api/books/:bookId/notes": () => unknown;

  "GET /api/community/books": () => unknown;
  "POST /api/community/books": (body: { bookId: string; [about: string]: unknown }) => unknown;
  "GET /api/community/books/:bookId": () => unknown;
  "DELETE /api/community/books/:bookId": () => unknown;
  "GET /api/community/books/:bookId/analysis": () => unknown;
  "POST /api/community/books/:bookId/ratings": (body: { rating: number }) => unknown;
  "POST /api/community/books/:bookId/access-requests": (body: { message: string }) => unknown;
  "GET /api/community/books/:bookId/reader-state": () => {
    /**
     * May be absent, here as in the answer to the PUT below, so a caller needs a starting value of
     * its own. The PUT takes the bare `ReaderState` as its body and not one wrapped in `state`.
     */
    state?: ReaderState;
    /**
     * Has to be narrowed before use, unlike `rating` within `ReaderState`, which is typed as a
     * number.
     */
    myRating?: unknown;
  };
  "PUT /api/community/books/:bookId/reader-state": (body: ReaderState) => { state?: ReaderState };
  "GET /api/community/books/:bookId/reader-activity": () => { readers?: unknown[] };
  "GET /api/community/books/:bookId/reader-activity/:readerId": () => unknown;
  "GET /api/community/books/:bookId/download?mode=:mode": () => Response;
  "GET /api/community/access-requests/incoming": () => unknown[] | AccessRequests;
  "POST /api/community/access-requests/:requestId/accept": () => unknown;
  "POST /api/community/access-requests/:requestId/decline": () => unknown;
  "GET /api/user/arc-inbox": () => unknown;
  "GET /api/user/arc-inbox?unread=1": () => unknown;
  "POST /api/user/arc-inbox/:notificationId/read": () => unknown;

  // The id is the manuscript's as long as there is no campaign.
  "GET /api/campaign-playbook/:id": () => CampaignPlaybook;
  "POST /api/campaign-playbook/:id": (body: object) => unknown;
  "PATCH /api/campaign-playbook/:id": (body: object) => unknown;
  "PUT /api/campaign-playbook/:id/channels": (body: { channels: unknown }) => unknown;
  "POST /api/campaign-playbook/:id/generate/primitives": () => unknown;
  "POST /api/campaign-playbook/:id/generate/assets": () => unknown;
  "GET /api/campaign-playbook/:id/jobs": () => unknown;
  "PATCH /api/campaign-playbook/:id/assets/:assetId": (body: object) => unknown;
  "POST /api/campaign-playbook/:id/assets/:assetId/variants": (
    body: Texts<"styleDirective">,
  ) => unknown;
  "POST /api/campaign-playbook/:id/assets/:assetId/image/generate": () => unknown;
}

/**
 * An object with a required text under each name: `Texts<"label" | "notes">` is `{ label: string;
 * notes: string }`. Where texts may be left out, it is wrapped in `Partial`, as for the promotion
 * of a version.
 */
type Texts<Name extends string> = Record<Name, string>;

/** A form whose parts have these names. */
export type FormWith<Name extends string> = FormData & { readonly partNames?: Name };

/** All such names in what an author sends. */
export type FormPart = NonNullable<
  Extract<Parameters<AuthorRequests[keyof AuthorRequests]>[0], FormData>["partNames"]
>;

/**
 * The union says which parts may occur, not that they all must. A `FormWith<"manuscript">` fits
 * here, since its names are among these, while a `FormWith<"cover">` is refused. `partNames` is
 * optional and lives in the type only, so a form needs no such property at run time. A name that
 * is added here also enters `FormPart`, because `AuthorRequests` uses this form; "cover" isn't in
 * there, as only `OnlineRequests` has it.
 */
type BookForm = FormWith<"manuscript" | "bookData" | "sender" | "deepAnalysis">;
/**
 * Names no book, because the id is in the path of the request. "manuscript" and "deepAnalysis"
 * also occur in `BookForm`; in `FormPart` such doubles collapse into one, so renaming a part here
 * leaves the old name valid there as long as another form has it.
 */
type AnalysisForm = FormWith<
  | "manuscript"
  | "analysisOptions"
  | "criticId"
  | "genre"
  | "sensitivityLens"
  | "language"
  | "force"
  | "deepAnalysis"
  | "criticTone"
  | "criticToneTargets"
>;

/** The text of a book after a change. */
interface KeptText {
  /**
   * Either field may be missing, both after a draft is stored and after a version is restored,
   * which are the two requests with this answer. A caller can't take them for granted.
   */
  draftUpdatedAt?: number;
  /** What the service calls it. */
  etag?: string;
}

/**
 * Has no id, so the caller can't choose one. The request is answered with parts of the book's
 * record and not with the entity alone.
 */
interface NewWorldMapEntity {
  name: string;
  /**
   * Any text passes the compiler here, for no union limits the kinds.
   */
  type: string;
  description?: string;
  role?: string;
}

/**
 * Each list may be missing, so `{}` fits too, and the contents have to be narrowed before use. The
 * request for incoming access requests may also be answered with a bare array. A caller has to
 * tell the two apart first, for instance with `Array.isArray`, as an array has none of these
 * names.
 */
export type AccessRequests = Partial<Record<"pending" | "previous" | "downloads", unknown>>;

/** How far a reader is in a shared book, and what that reader thinks of it. */
export type ReaderState = Record<string, unknown> & { rating?: number };

/**
 * The four lists are required, so they can be looped over without a test for undefined, but their
 * elements are unknown and need narrowing.
 */
export interface CampaignPlaybook {
  /**
   * Being unknown, this may also be null or undefined as far as the compiler can tell. It has to
   * be tested before anything is read from it.
   */
  campaign: unknown;
  channels: unknown[];
  assets: unknown[];
  primitives: unknown[];
  jobs: unknown[];
  /**
   * `unknown` would already admit undefined; the question mark also allows the key itself to be
   * left out.
   */
  analysisCoverage?: unknown;
}

/** "/api/goals" of "GET /api/goals". */
export type PathIn<Name> = Name extends `${string} ${infer Path}` ? Path : never;
/**
 * `PathIn` works on each name by itself, and equal results merge: "GET /api/goals" and "POST
 * /api/goals" give one "/api/goals". A query belongs to the path, so "/api/activity" and
 * "/api/activity?limit=:limit" are two. Colons may only mark places to fill, because `withRetries`
 * counts them to know how many arguments belong to the path:
 * "/api/books/:bookId/versions/:versionId/download" has two, hence two ids.
 */
export type ServicePath = PathIn<keyof ServiceRequests>;

/**
 * The methods that are listed for a path: for "/api/goals/:goalId" they are "PATCH" | "DELETE".
 * `Name` is a parameter only so that the condition is tested for one name after the other; with
 * `keyof ServiceRequests` in its place, the whole union would be tested at once and the result
 * would be never. Callers leave it at its default.
 */
export type MethodOf<
  Path extends string,
  Name = keyof ServiceRequests,
> = Name extends `${infer Method} ${Path}` ? Method : never;

/**
 * Joins method and path to a key again and looks up its function type. The intersection convinces
 * the compiler that the text is a key while both parts are still generic; a pair that isn't listed
 * ends as never. For "/api/goals" and "POST" this is `(body: NewGoal) => Goal`, from which
 * `SentTo` makes `[body: NewGoal]` and `AnswerTo` makes `Goal`. With "GET" there is no parameter,
 * so `SentTo` is empty.
 */
type RequestTo<Path extends string, Method extends string> = ServiceRequests[`${Method} ${Path}` &
  keyof ServiceRequests];

/** What fills the places such as ":bookId" in a path, in their order. */
export type PathParams<Path extends string> = Path extends `${string}/:${infer Rest}`
  ? [id: string, ...PathParams<Rest>]
  : Path extends `${string}=:${infer Rest}`
    ? [value: string | number, ...PathParams<Rest>]
    : [];

/** The body, if the request takes one. No text can be one: it would pass for the author's token. */
export type SentTo<Path extends string, Method extends string> = Extract<
  Parameters<RequestTo<Path, Method>>,
  [object?]
>;

/** Never for a file: that has to be downloaded. */
export type AnswerTo<Path extends string, Method extends string> = Exclude<
  ReturnType<RequestTo<Path, Method>>,
  Response
>;
