import { Component, type ErrorInfo, type ReactNode } from "react";

/** An overlay that can't be drawn stays away until its plug-in is switched off and on. */
export class PluginOverlayErrorBoundary extends Component<{ children?: ReactNode }> {
  override state = { hasError: false };

  static getDerivedStateFromError = () => ({ hasError: true });

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo): void {
    console.error(
      "[PluginHost] plugin overlay crashed; hiding overlays until toggled off and on:",
      error,
      componentStack,
    );
  }

  override render(): ReactNode {
    return this.state.hasError ? null : this.props.children;
  }
}
