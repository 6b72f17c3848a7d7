/*
 * Keeps one VisualLineNavigation while the component is mounted; a driver passed in later is not
 * taken up.
 */
import { useState } from "react";
import type { LayoutDriver } from "../pipeline/LayoutDriver";
import { VisualLineNavigation } from "./VisualLineNavigation";

export function useVisualLineNavigation(driver: LayoutDriver): VisualLineNavigation {
  const [navigation] = useState(() => new VisualLineNavigation(driver));
  return navigation;
}
