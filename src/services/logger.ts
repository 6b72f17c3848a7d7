/*
 * Turns messages, service calls and uncaught page errors into log entries for the console and, if
 * switched on, the shell's log file. Messages pass the minimum level in `#log`, are completed by
 * `#entry` and go out through `#write`; service calls skip the level check. For the file,
 * `fileLine` makes one line of each entry, with the context as JSON. The module makes one shared
 * logger when it is loaded and exports some of its methods as plain functions.
 */
import { timedId } from "./timedId";

/**
 * The numbers are compared with the minimum level and also serve as indexes into the two lists
 * below, so all three must keep the same order.
 */
export const LogLevel = { DEBUG: 0, INFO: 1, WARN: 2, ERROR: 3, FATAL: 4 } as const;
export type LogLevel = (typeof LogLevel)[keyof typeof LogLevel];

const LEVEL_NAMES = ["DEBUG", "INFO", "WARN", "ERROR", "FATAL"] as const;
/**
 * The console has no channel for FATAL, which therefore shares "error".
 */
const CONSOLE_CHANNELS = ["debug", "info", "warn", "error", "error"] as const;
/** Longer calls are worth a warning. */
const SLOW_CALL_MS = 5000;

type LogContext = Readonly<Record<string, unknown>>;

export interface LogEntry {
  /** As in 2026-03-01T09:05:07.123Z. */
  timestamp: string;
  level: LogLevel;
  message: string;
  context?: LogContext;
  userId?: string;
  sessionId: string;
  userAgent: string;
  url: string;
}

/** How one call of the service went. */
export interface ApiCallLog {
  /** The path, without the service's address. */
  endpoint: string;
  method: string;
  /** 0 when no answer came. */
  status: number;
  /** Milliseconds. */
  duration: number;
  success: boolean;
  error?: string;
  /** Characters. */
  requestSize: number;
  responseSize: number;
  userAgent: string;
  timestamp: string;
}

/** Writes to the console and, when the author wants log files, to the shell. It never throws. */
export class Logger {
  readonly #sessionId = timedId("session");
  #logLevel: LogLevel = LogLevel.INFO;
  #fileLoggingEnabled = false;
  #userId?: string;

  constructor() {
    if (typeof window !== "undefined") this.#logUncaughtErrors();
    // Made only to read the time, browser and address. They go into the first message because
    // later lines show just time, level, message and context.
    const { timestamp, userAgent, url } = this.#entry(LogLevel.INFO, "");
    this.info("Session started", { sessionId: this.#sessionId, userAgent, url, timestamp });
  }

  /**
   * Arrow functions in fields keep their `this`, which the destructured exports at the end of the
   * module rely on. The ordinary methods further down must be called on the logger.
   */
  debug = (message: string, context?: LogContext) => this.#log(LogLevel.DEBUG, message, context);
  info = (message: string, context?: LogContext) => this.#log(LogLevel.INFO, message, context);
  warn = (message: string, context?: LogContext) => this.#log(LogLevel.WARN, message, context);
  error = (message: string, context?: LogContext) => this.#log(LogLevel.ERROR, message, context);
  fatal = (message: string, context?: LogContext) => this.#log(LogLevel.FATAL, message, context);

  /** Calls are recorded whatever the minimum level. */
  logApiCall = (call: ApiCallLog) => {
    const level = call.success ? LogLevel.DEBUG : LogLevel.ERROR;
    const { endpoint, method, duration } = call;
    // Straight to `#write`, past the level check in `#log`. The warning below does go through it,
    // so a minimum level of ERROR silences it.
    this.#write(
      this.#entry(level, `API Call: ${method} ${endpoint}`, { ...call, type: "api_call" }),
    );
    if (duration > SLOW_CALL_MS) {
      this.warn("Slow API call detected", { endpoint, duration, method });
    }
  };

  logUserAction = (action: string, context?: LogContext) =>
    this.info(`User Action: ${action}`, { ...context, type: "user_action" });

  logErrorBoundary(error: Error, { componentStack }: { componentStack?: string | null }) {
    const { message, stack } = error;
    // Message and stack are passed as plain texts, so the entry doesn't depend on how an error is
    // shown.
    this.error("A part of the screen could not be drawn", {
      error: message,
      stack,
      componentStack,
      type: "error_boundary",
    });
  }

  setUserId(userId: string) {
    this.#userId = userId;
    this.info("User authenticated", { userId });
  }

  setLogLevel(level: LogLevel) {
    this.#logLevel = level;
  }

  /** Whether the shell's log file gets the lines, too. */
  enableFileLogging = (enabled: boolean) => {
    // Set before the message is logged: "enabled" is the first line in the file, while "disabled"
    // reaches the console only.
    this.#fileLoggingEnabled = enabled;
    this.info(`File logging ${enabled ? "enabled" : "disabled"}`);
  };

  time = (label: string) => console.time(label);
  timeEnd = (label: string) => console.timeEnd(label);

  #logUncaughtErrors() {
    window.addEventListener("error", ({ message, filename, lineno, colno, error }) => {
      // No error: the browser measures the rest in the next frame.
      if (message.startsWith("ResizeObserver loop")) return;
      this.error("Uncaught error in the page", { message, filename, lineno, colno, error });
    });
    window.addEventListener("unhandledrejection", ({ reason, promise }) =>
      this.error("Unhandled promise rejection", { reason, promise }),
    );
  }

  #log(level: LogLevel, message: string, context?: LogContext) {
    // The level itself is included: at INFO, the default, `info` is written and `debug` is
    // dropped.
    if (level >= this.#logLevel) this.#write(this.#entry(level, message, context));
  }

  #entry(level: LogLevel, message: string, context?: LogContext): LogEntry {
    return {
      timestamp: new Date().toISOString(),
      level,
      message,
      context,
      userId: this.#userId,
      sessionId: this.#sessionId,
      userAgent: globalThis.navigator?.userAgent ?? "",
      url: globalThis.location?.href ?? "",
    };
  }

  /**
   * The console gets the local time and the context as a live object, the file the ISO time and
   * JSON. An empty context is still passed to the console but left out of the file.
   */
  #write(entry: LogEntry) {
    const { timestamp, level, message, context } = entry;
    const time = new Date(timestamp).toLocaleTimeString();
    const line = `[${time}] [${LEVEL_NAMES[level]}] ${message}`;
    console[CONSOLE_CHANNELS[level]](line, ...(context ? [context] : []));
    if (this.#fileLoggingEnabled) handToShell(fileLine(entry));
  }
}

/**
 * Without a window, a bridge or its `writeLog`, the optional chain ends before `catch` and the
 * line is dropped. Nobody waits for the write.
 */
function handToShell(line: string) {
  // A failure is not logged: that would only fail again.
  if (typeof window !== "undefined") window.DesktopBridge?.writeLog?.(line).catch(() => {});
}

function fileLine({ timestamp, level, message, context }: LogEntry): string {
  const line = `[${timestamp}] [${LEVEL_NAMES[level]}] ${message}`;
  const hasFields = context && Object.keys(context).length > 0;
  // One entry must stay one line. A run of breaks becomes a single space, so "Two\r\nlines" turns
  // into "Two lines". JSON escapes \n by itself but leaves U+2028 and U+2029 as they are, hence
  // the replacement over the whole line.
  return (hasFields ? `${line} ${contextAsJson(context)}` : line).replace(
    /[\r\n\u2028\u2029]+/g,
    " ",
  );
}

function contextAsJson(context: LogContext): string {
  try {
    return JSON.stringify(context, showError);
  } catch {
    // One of the values leads back to itself, say: the others can still be written.
    const fields = Object.entries(context).map(([name, value]) => [name, plainValue(value)]);
    // With `{ circle, pages: 3 }` only the circle is reduced to "[object Object]"; `pages` stays
    // 3.
    return JSON.stringify(Object.fromEntries(fields));
  }
}

/** JSON shows nothing of an error by itself. */
const showError = (_name: string, value: unknown) =>
  value instanceof Error ? { name: value.name, message: value.message, stack: value.stack } : value;

/**
 * Parses the JSON again so that the caller can embed the value without quoting it twice.
 * `undefined` and functions have no JSON and become null.
 */
function plainValue(value: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(value, showError) ?? "null");
  } catch {
    // Names the kind of value without calling its own `toString`; 3n gives "[object BigInt]".
    return Object.prototype.toString.call(value);
  }
}

/**
 * Loading the module already logs "Session started", to the console only, as file logging is still
 * off.
 */
export const logger = new Logger();

export const { debug, info, warn, error, fatal, logApiCall, logUserAction, enableFileLogging } =
  logger;
