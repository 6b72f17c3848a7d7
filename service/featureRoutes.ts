import { Hono } from "hono";
import type { FeatureFlags } from "../src/services/records/featureFlags";
import { COUNTED_ANALYSES } from "./analysis/keepResults";
import { serverOf } from "./model/askModel";
import { readModelSettings } from "./model/modelSettings";
import type { Store } from "./store/Store";

/** What this service can do. The page asks before anybody has signed in. */
export const featureRoutes = (store: Store, modelSettings: string) =>
  new Hono().get("/api/feature-flags", async (context) => {
    const model = await readModelSettings(modelSettings);
    return context.json<FeatureFlags>({
      codexEnabled: true,
      quilldeskEnabled: true,
      engineSelectionEnabled: true,
      characterChatEnabled: false,
      firstSignIn: store.isNew,
      ...("missing" in model
        ? { missingModel: model.missing }
        : { modelServer: serverOf(model.address) }),
      analyses: COUNTED_ANALYSES,
    });
  });
