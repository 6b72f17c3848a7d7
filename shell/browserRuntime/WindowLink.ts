/*
 * Carries messages between this program and the scripts in the window, over the browser's
 * debugging protocol. A script calls a binding with packed text; `answer` unpacks it, runs the
 * handler of its channel and delivers the result or the failure under the same id. Pushes leave
 * through the same `deliver`, but carry no id and expect no reply.
 */
import { readStream, type Session } from "../../service/browser/BrowserConnection";
import { keepForPage } from "./bytesForPage";
import { packMessage, unpackMessage } from "./packMessage";
import { requestHandlers } from "./requestHandlers";
import type { FromWindow, ToWindow } from "./windowMessages";

/** Answers the scripts in the window, and tells them what they did not ask for. */
export class WindowLink {
  constructor(private readonly session: Session) {
    // Listening starts before the binding exists, so no call can go unheard.
    session.on("Runtime.bindingCalled", ({ payload, executionContextId }) =>
      this.answer(payload, executionContextId),
    );
    session.send("Runtime.enable");
    session.send("Runtime.addBinding", { name: "quilletRequest" });
  }

  pushToFrame(channel: string, ...args: unknown[]): void {
    this.deliver({ type: "push", channel, args }, "window");
  }

  pushToPage(channel: string, ...args: unknown[]): void {
    this.deliver({ type: "push", channel, args }, "frames[0]");
  }

  private async answer(request: string, contextId: number): Promise<void> {
    const fetchBytes = (place: string) => this.readBlob(place, contextId);
    const { id, channel, args } = (await unpackMessage(request, fetchBytes)) as FromWindow;
    let answer: ToWindow;
    try {
      const handler = requestHandlers.get(channel);
      if (!handler) throw new Error(`Nothing answers "${channel}".`);
      // Awaited inside the `try`, so a handler's rejected promise becomes a failure message too.
      answer = { type: "answer", id, value: await handler(...(args as never[])) };
    } catch (error) {
      const message = error instanceof Error ? error.message : String(error);
      answer = { type: "failure", id, message };
    }
    // The answer goes to the very context that asked; a push names none and runs in the page's
    // default one.
    this.deliver(answer, "window", contextId);
  }

  private deliver(message: ToWindow, window: string, contextId?: number): void {
    const text = JSON.stringify(packMessage(message, keepForPage));
    // JSON can stand in the call as it is. A document without `quilletReceive` drops the message.
    const expression = `${window}.quilletReceive?.(${text})`;
    this.session.send("Runtime.evaluate", { expression, contextId });
  }

  /** Bytes that a script in the window keeps for us. Reading them does not halt the page. */
  private async readBlob(place: string, contextId: number): Promise<Uint8Array> {
    const { session } = this;
    const expression = `quilletTakeBlob("${place}")`;
    const { result } = await session.send("Runtime.evaluate", { expression, contextId });
    const objectId = result.objectId ?? "";
    const { uuid } = await session.send("IO.resolveBlob", { objectId });
    const bytes = await readStream(session, `blob:${uuid}`);
    // The handle keeps the blob alive in the page, so it is released only after the reading.
    session.send("Runtime.releaseObject", { objectId });
    // A copy of its own: behind a small Buffer lie other bytes too.
    return new Uint8Array(bytes);
  }
}
