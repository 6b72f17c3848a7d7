import "./toolkitPatches";
import { ExtensionManager } from "./extensionManager";
import { createStarterKit } from "./starterKit";

/** Its commands serve the whole page; every editor takes the plug-ins of a manager of its own. */
export const singletonManager = new ExtensionManager(createStarterKit());
singletonManager.buildSchema();
singletonManager.initializeRuntime();

/** The schema of every editing document. */
export const schema = singletonManager.getSchema();
