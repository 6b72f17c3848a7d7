/*
 * Makes, reads and changes the marketing campaign of a book. Callers give the token and e-mail
 * first, while the requests that `ask` makes take them last; `authorFirst` turns the order round,
 * and functions that have to wrap a value in a body do so by hand. Start with the manuscript's id
 * to create or find the playbook, then use the campaign's id that it holds for the rest.
 */
import type { UserEmail } from "../records/userProfile";
import { withRetries } from "../request/withRetries";
import type { CampaignPlaybook } from "../serviceRequests";

/**
 * Must be given even when it is undefined, because the other arguments come after it.
 */
type Email = UserEmail | undefined;

const ask = withRetries(2, 1000);

/** Puts the token and the e-mail before all else. */
const authorFirst =
  <Given extends unknown[], Answer>(
    request: (...given: [...Given, token: string, userEmail?: UserEmail]) => Answer,
  ) =>
  (token: string, userEmail: Email, ...given: Given) =>
    request(...given, token, userEmail);

/** Takes the manuscript's id. */
export const createCampaignPlaybook = authorFirst(ask("POST /api/campaign-playbook/:id"));

/** Undefined when the book has no campaign and no analysis to make one from. */
export async function getCampaignPlaybook(
  token: string,
  userEmail: Email,
  manuscriptId: string,
): Promise<CampaignPlaybook | undefined> {
  const answer = await ask("GET /api/campaign-playbook/:id")(manuscriptId, token, userEmail);
  // Three outcomes: a campaign is answered as it came; coverage alone becomes a playbook with
  // `campaign: null` and empty lists, so that callers can walk the lists without checks; neither
  // gives undefined.
  if (answer?.campaign) return answer;
  const analysisCoverage = answer?.analysisCoverage;
  if (!analysisCoverage) return undefined;
  const nothing = { channels: [], assets: [], primitives: [], jobs: [] };
  return { campaign: null, ...nothing, analysisCoverage };
}

// From here on the id is the campaign's.

export const updateCampaignPlaybook = authorFirst(ask("PATCH /api/campaign-playbook/:id"));
export const generateCampaignPrimitives = authorFirst(
  ask("POST /api/campaign-playbook/:id/generate/primitives"),
);
/**
 * One retry after a much longer delay than usual: 10,000 against the 1,000 of `ask`.
 */
export const generateCampaignAssets = authorFirst(
  withRetries(1, 10_000)("POST /api/campaign-playbook/:id/generate/assets"),
);
export const getCampaignJobs = authorFirst(ask("GET /api/campaign-playbook/:id/jobs"));
/**
 * A call with (token, userEmail, id, assetId, ...) reaches the request as (id, assetId, ...,
 * token, userEmail).
 */
export const updateCampaignAsset = authorFirst(
  ask("PATCH /api/campaign-playbook/:id/assets/:assetId"),
);
export const generateCampaignAssetImage = authorFirst(
  withRetries(2, 120_000)("POST /api/campaign-playbook/:id/assets/:assetId/image/generate"),
);

export const updateCampaignChannels = (
  token: string,
  userEmail: Email,
  campaignId: string,
  channels: unknown,
) => ask("PUT /api/campaign-playbook/:id/channels")(campaignId, { channels }, token, userEmail);

export const generateCampaignVariants = (
  token: string,
  userEmail: Email,
  campaignId: string,
  assetId: string,
  styleDirective: string,
) => {
  const request = ask("POST /api/campaign-playbook/:id/assets/:assetId/variants");
  // The ids stand in the order of the route's placeholders; swapped, they would still be strings
  // and the mistake would pass the type check.
  return request(campaignId, assetId, { styleDirective }, token, userEmail);
};
