/*
 * Builds the one route that reports the service's state: fixed flags, whether the store is new,
 * and either what the model settings lack or the server they name, never both.
 */
import { COUNTED_ANALYSES } from "./analysis/keepResults";
import type { OpenRoutes } from "./answerRequests";
import { serverOf } from "./model/askModel";
import { readModelSettings } from "./model/modelSettings";
import type { Store } from "./store/Store";

/** What this service can do. The page asks before anybody has signed in. */
export const featureRoutes = (store: Store, modelSettings: string) =>
  ({
    "GET /api/feature-flags": async () => {
      // Called anew for each request, not once when the routes are built.
      const model = await readModelSettings(modelSettings);
      return {
        codexEnabled: true,
        quilldeskEnabled: true,
        engineSelectionEnabled: true,
        characterChatEnabled: false,
        firstSignIn: store.isNew,
        ...("missing" in model
          ? { missingModel: model.missing }
          : { modelServer: serverOf(model.address) }),
        analyses: COUNTED_ANALYSES,
      };
    },
  }) satisfies Partial<OpenRoutes>;
