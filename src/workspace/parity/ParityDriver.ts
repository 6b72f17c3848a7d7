/*
 * Lets an outside program load a file into the editor and get it back as a DOCX. Opening reads the
 * bytes through the desktop bridge and publishes them in a snapshot, from which the page mounts an
 * editor; that editor then fills the ref held here. Both opening and saving poll this ref, since
 * the editor becomes ready some time after it is mounted. Saving needs an editor that is mounted
 * already.
 */
import { numberNotes } from "../../docx/save/numberNotes";
import { Subscribable } from "../../editor/state/history/Subscribable";
import type { DocxEditorHandle } from "../../editor/widget/DocxEditorHandle";
import { pause } from "../../model/pause";

/**
 * Opening waits up to 50 × 200 ms = 10 s for content, saving up to 25 × 200 ms = 5 s for the
 * agent.
 */
const STEP_MS = 200;
const STEPS_UNTIL_OPEN = 50;
const STEPS_UNTIL_WRITABLE = 25;

interface LoadedFixture {
  /** Counts the files: each gets an editor of its own. */
  readonly generation: number;
  readonly buffer?: ArrayBuffer;
  readonly fixtureName?: string;
  /** What became of the last save to a path. */
  readonly saveInfo?: string;
}

interface ParityOpenResult {
  ok: true;
  name: string;
  bytes: number;
  /** Paragraphs and tables; 0 when none came in time. */
  contentCount: number;
  warning?: string;
}

/** Without a path nothing is written, and only the size is told. */
export interface ParitySaveResult {
  ok: true;
  bytes: number;
  path?: string;
  totalPages?: number | null;
  hasAgent?: boolean | null;
}

/** Opens and saves files through the editor for a program outside the page. Every failure is thrown to it. */
export class ParityDriver extends Subscribable<LoadedFixture> {
  readonly editor: { current: DocxEditorHandle | null } = { current: null };

  constructor() {
    super({ generation: 0 });
  }

  /**
   * Read at the time of the call, so it gives null before an editor is mounted and the newer one
   * after another file is opened.
   */
  getEditorRef = () => this.editor.current;

  open = async (path: string): Promise<ParityOpenResult> => {
    const file = await window.DesktopBridge?.readFilePath?.(path);
    if (!file) throw new Error(`readFilePath returned null for ${path}`);
    const { name } = file;
    // The copy has a buffer of its own that holds just the file's bytes, even if the bytes that
    // came were a view on a larger one.
    const { buffer } = file.buffer.slice();
    const generation = this.snapshot.generation + 1;
    this.setSnapshot({ ...this.snapshot, generation, buffer, fixtureName: name });

    const opened = { ok: true, name, bytes: buffer.byteLength } as const;
    for (let step = 0; step < STEPS_UNTIL_OPEN; step++) {
      await pause(STEP_MS);
      // Checked after each pause and before counting: a later call has raised the generation by
      // then, and the blocks in the editor would be those of its file.
      if (generation !== this.snapshot.generation) {
        throw new Error("open() superseded by another open() call");
      }
      const contentCount = this.countBlocks();
      if (contentCount > 0) return { ...opened, contentCount };
    }
    // Running out of steps is no error here. The call still resolves, with a count of 0 and the
    // warning.
    return { ...opened, contentCount: 0, warning: "parse did not complete in 10s" };
  };

  save = async (savePath?: string): Promise<ParitySaveResult> => {
    const editor = this.editor.current;
    if (!editor) throw new Error("editor not mounted");
    // Pages and agent are noted before the wait, so they tell how things stood when the call came
    // in.
    const totalPages = editor.getTotalPages();
    const hasAgent = editor.getAgent() !== null;
    // Ends as soon as there is an agent. When the steps run out, the save is tried all the same.
    for (let step = 0; step < STEPS_UNTIL_WRITABLE && !editor.getAgent(); step++)
      await pause(STEP_MS);

    const saved = await editor.save();
    if (!saved) throw new Error("editor.save() returned null");
    // The notes are numbered in the saved file, not in the editor, so the size told and the bytes
    // written are those of the numbered file.
    const docx = await (await numberNotes(new Blob([saved]))).arrayBuffer();
    if (savePath === undefined) return { ok: true, bytes: docx.byteLength };
    const written = await window.DesktopBridge?.paritySaveAs?.(docx, savePath);
    // A missing bridge ends here too, as it leaves the result undefined.
    if (!written?.ok) throw new Error(`paritySaveAs failed: ${written?.error}`);
    const { bytes, path } = written;
    this.setSnapshot({ ...this.snapshot, saveInfo: `wrote ${bytes} bytes to ${path}` });
    return { ok: true, bytes, path, totalPages, hasAgent };
  };

  /**
   * A document that is still beginning counts as 0, which keeps the opening loop waiting until the
   * real content is there.
   */
  private countBlocks(): number {
    const document = this.editor.current?.getAgent()?.getDocument();
    return document && !document.isBeginning ? document.package.document.content.length : 0;
  }
}

declare global {
  interface Window {
    __quilldesk_parity?: Pick<ParityDriver, "open" | "save" | "getEditorRef">;
    /** Whoever drives the page waits for this. */
    __QUILLDESK_PARITY_READY__?: boolean;
  }
}
