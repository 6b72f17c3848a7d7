/*
 * Catches what its children throw while rendering and draws a fallback in their place. React first
 * asks `getDerivedStateFromError` for the state that makes `render` choose the fallback, then
 * calls `componentDidCatch`, which adds the component stack and tells the host. A reset mounts the
 * children anew; if they throw again, the same path starts over.
 */
import { Component, type ErrorInfo, type ReactNode } from "react";
import { DefaultErrorFallback } from "./DefaultErrorFallback";

interface ErrorBoundaryProps {
  children?: ReactNode;
  onError?: (error: Error, errorInfo: ErrorInfo) => void;
  /** Drawn in place of the usual panel. */
  fallback?: ReactNode | ((error: Error, resetError: () => void) => ReactNode);
  showDetails?: boolean;
}

interface ErrorBoundaryState {
  hasError: boolean;
  error: Error | null;
  /** Known a moment after the error. */
  errorInfo: ErrorInfo | null;
}

const NO_ERROR: ErrorBoundaryState = { hasError: false, error: null, errorInfo: null };

/** When something in it can't be drawn, it says so and offers to try again. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, ErrorBoundaryState> {
  override state = NO_ERROR;

  /**
   * Anything can be thrown, even null. Wrapping it gives `render` an object to test, so `throw
   * null` becomes an Error with the message "null".
   */
  static getDerivedStateFromError(error: unknown): Partial<ErrorBoundaryState> {
    return { hasError: true, error: error instanceof Error ? error : new Error(String(error)) };
  }

  override componentDidCatch(error: Error, errorInfo: ErrorInfo): void {
    this.setState({ errorInfo });
    console.error("ErrorBoundary caught an error:", error, errorInfo);
    this.props.onError?.(error, errorInfo);
  }

  /**
   * An arrow function, since it is handed on as a bare callback and must keep its `this`.
   */
  resetError = () => this.setState(NO_ERROR);

  override render(): ReactNode {
    const { children, fallback, showDetails = true } = this.props;
    const { error, errorInfo } = this.state;
    if (!error) return children;
    if (typeof fallback === "function") return fallback(error, this.resetError);
    return (
      fallback ?? (
        <DefaultErrorFallback
          error={error}
          errorInfo={errorInfo}
          showDetails={showDetails}
          onReset={this.resetError}
        />
      )
    );
  }
}
