/**
 * Tells whether the painted pages show the newest state of the text. While they do not, a caret or
 * selection would be drawn where the letters stood before.
 */
export class LayoutSelectionGate {
  private stateSeq = 0;
  private renderSeq = 0;
  private isLayoutRunning = false;
  private hasPendingRender = false;
  private readonly callbacks = new Set<() => void>();

  setStateSeq(seq: number): void {
    this.stateSeq = seq;
  }

  incrementStateSeq(): number {
    return ++this.stateSeq;
  }

  getStateSeq = () => this.stateSeq;

  getRenderSeq = () => this.renderSeq;

  onLayoutStart(): void {
    this.isLayoutRunning = true;
  }

  /** `seq` is what `getStateSeq` said when the layout began. */
  onLayoutComplete(seq: number): void {
    this.renderSeq = seq;
    this.isLayoutRunning = false;
    if (this.hasPendingRender && this.isSafeToRender()) this.render();
  }

  isSafeToRender = () => !this.isLayoutRunning && this.renderSeq >= this.stateSeq;

  /** Runs the callbacks now, or once when the pages have caught up. */
  requestRender(): void {
    if (this.isSafeToRender()) this.render();
    else this.hasPendingRender = true;
  }

  onRender(callback: () => void): () => void {
    this.callbacks.add(callback);
    return () => this.callbacks.delete(callback);
  }

  reset(): void {
    this.stateSeq = 0;
    this.renderSeq = 0;
    this.isLayoutRunning = false;
    this.hasPendingRender = false;
  }

  getDebugInfo = () => ({
    stateSeq: this.stateSeq,
    renderSeq: this.renderSeq,
    layoutUpdating: this.isLayoutRunning,
    hasPendingRender: this.hasPendingRender,
    isSafe: this.isSafeToRender(),
  });

  private render(): void {
    this.hasPendingRender = false;
    for (const callback of this.callbacks) {
      try {
        callback();
      } catch (error) {
        console.error("LayoutSelectionGate: render callback error", error);
      }
    }
  }
}
