import { createContext, useContext, useSyncExternalStore } from "react";
import type { ToldByPages } from "../../services/tellByPages";
import { StoryPages } from "./StoryPages";

export const StoryPagesContext = createContext(new StoryPages());

/** What the pages of the open editor tell of the story: null until they have been searched, undefined when they can't be. */
export function useStoryPages(): ToldByPages | null | undefined {
  const { subscribe, getSnapshot } = useContext(StoryPagesContext);
  return useSyncExternalStore(subscribe, getSnapshot);
}
