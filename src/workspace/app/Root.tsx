import { App } from "./App";

/** What the page mounts, and nothing beside it. */
export const Root = () => <App />;
