import { type ChildProcessWithoutNullStreams, spawn } from "node:child_process";
import { isRecord } from "../stores/isRecord";
import { findPagewrightExecutable } from "./engineFiles";

const PAGEWRIGHT_SIDECAR_TIMEOUT_MS = 300;

interface PendingRequest {
  resolve: (response: unknown) => void;
  reject: (error: Error) => void;
  timer: NodeJS.Timeout;
}

let pagewrightSidecar: ChildProcessWithoutNullStreams | null = null;
/** What the process has written since its last whole line. */
let pagewrightSidecarStdout = "";
/** Goes on counting over all processes, so that no reply can meet another request. */
let pagewrightNextRequestId = 1;
/** By id. They all belong to the running process: whoever forgets it fails them first. */
const pagewrightPendingRequests = new Map<number, PendingRequest>();

/** Sends one request to the long-lived engine process, and starts it when there is none. */
export async function runPagewrightSidecar(request: unknown): Promise<unknown> {
  const sidecar = getPagewrightSidecar();
  const id = pagewrightNextRequestId++;
  const line = JSON.stringify({ ...(isRecord(request) ? request : {}), id });

  return new Promise((resolve, reject) => {
    const fail = (error: Error) => {
      if (!takePendingRequest(id)) return;
      reject(error);
      stopPagewrightSidecar();
    };
    const timer = setTimeout(
      () => fail(new Error("Pagewright sidecar request timed out")),
      PAGEWRIGHT_SIDECAR_TIMEOUT_MS,
    );
    pagewrightPendingRequests.set(id, { resolve, reject, timer });
    sidecar.stdin.write(`${line}\n`, (error) => {
      if (error) fail(error);
    });
  });
}

/** Ends the process, if there is one. The next request starts a new one. */
export function stopPagewrightSidecar(): void {
  const sidecar = pagewrightSidecar;
  if (!sidecar) return;
  forgetPagewrightSidecar(new Error("Pagewright sidecar stopped"));
  sidecar.kill("SIGKILL");
}

function getPagewrightSidecar(): ChildProcessWithoutNullStreams {
  if (pagewrightSidecar) return pagewrightSidecar;
  const executable = findPagewrightExecutable();
  if (!executable) throw new Error("Pagewright executable not found.");

  const sidecar = spawn(executable, ["sidecar"], { windowsHide: true });
  pagewrightSidecar = sidecar;
  // A process that was stopped reports its end later, when another one may be at work already.
  const isCurrent = () => sidecar === pagewrightSidecar;
  sidecar.on("error", (error) => {
    if (isCurrent()) forgetPagewrightSidecar(error);
  });
  // Not "exit": the last replies may still be on their way then.
  sidecar.on("close", (code, signal) => {
    const status = code === null ? "" : ` with code ${code}`;
    const killer = signal === null ? "" : ` (${signal})`;
    if (isCurrent()) {
      forgetPagewrightSidecar(new Error(`Pagewright sidecar exited${status}${killer}`));
    }
  });
  // Each write reports its own failure; without a listener this event would end the shell.
  sidecar.stdin.on("error", () => {});
  sidecar.stdout.setEncoding("utf8").on("data", (piece: string) => {
    if (isCurrent()) readPagewrightSidecarOutput(piece);
  });
  sidecar.stderr.setEncoding("utf8").on("data", (piece: string) => {
    console.warn("[Pagewright sidecar]", piece.trim());
  });
  return sidecar;
}

function readPagewrightSidecarOutput(piece: string): void {
  const lines = (pagewrightSidecarStdout + piece).split(/\r?\n/);
  pagewrightSidecarStdout = lines.pop()!;
  lines.forEach(handlePagewrightSidecarLine);
}

function handlePagewrightSidecarLine(line: string): void {
  if (!line.trim()) return;
  let reply: unknown;
  try {
    reply = JSON.parse(line);
  } catch {
    rejectPendingPagewrightRequests(new Error(`Pagewright sidecar returned invalid JSON: ${line}`));
    stopPagewrightSidecar();
    return;
  }
  if (!isRecord(reply) || typeof reply.id !== "number") return;
  const request = takePendingRequest(reply.id);
  if (reply.ok === true) request?.resolve(reply.response);
  else request?.reject(new Error(String(reply.error || "Pagewright sidecar request failed")));
}

function takePendingRequest(id: number): PendingRequest | undefined {
  const request = pagewrightPendingRequests.get(id);
  clearTimeout(request?.timer);
  pagewrightPendingRequests.delete(id);
  return request;
}

function forgetPagewrightSidecar(reason: Error): void {
  pagewrightSidecar = null;
  pagewrightSidecarStdout = "";
  rejectPendingPagewrightRequests(reason);
}

function rejectPendingPagewrightRequests(error: Error): void {
  for (const id of [...pagewrightPendingRequests.keys()]) takePendingRequest(id)?.reject(error);
}
