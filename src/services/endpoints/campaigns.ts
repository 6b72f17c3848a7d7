import type { UserEmail } from "../records/userProfile";
import { withRetries } from "../request/withRetries";
import type { CampaignPlaybook } from "../serviceRequests";

type Email = UserEmail | undefined;
type Payload = Record<string, unknown>;

const ask = withRetries(2, 1000);

/** `id` is the manuscript's. */
export const createCampaignPlaybook = (token: string, email: Email, id: string, body: Payload) =>
  ask("POST /api/campaign-playbook/:id", { id, body }, token, email);

/** Undefined when the manuscript with this id has no campaign and no analysis to make one from. */
export async function getCampaignPlaybook(
  token: string,
  email: Email,
  id: string,
): Promise<CampaignPlaybook | undefined> {
  const answer = await ask("GET /api/campaign-playbook/:id", { id }, token, email);
  if (answer?.campaign) return answer;
  const analysisCoverage = answer?.analysisCoverage;
  if (!analysisCoverage) return undefined;
  const nothing = { channels: [], assets: [], primitives: [], jobs: [] };
  return { campaign: null, ...nothing, analysisCoverage };
}

// From here on `id` is the campaign's.

export const updateCampaignPlaybook = (token: string, email: Email, id: string, body: Payload) =>
  ask("PATCH /api/campaign-playbook/:id", { id, body }, token, email);

export const updateCampaignChannels = (
  token: string,
  email: Email,
  id: string,
  channels: unknown,
) => ask("PUT /api/campaign-playbook/:id/channels", { id, body: { channels } }, token, email);

export const generateCampaignPrimitives = (token: string, email: Email, id: string) =>
  ask("POST /api/campaign-playbook/:id/generate/primitives", { id }, token, email);

export const generateCampaignAssets = (token: string, email: Email, id: string) =>
  withRetries(1, 10_000)("POST /api/campaign-playbook/:id/generate/assets", { id }, token, email);

export const getCampaignJobs = (token: string, email: Email, id: string) =>
  ask("GET /api/campaign-playbook/:id/jobs", { id }, token, email);

export const generateCampaignVariants = (
  token: string,
  email: Email,
  id: string,
  assetId: string,
  styleDirective: string,
) => {
  const sent = { id, assetId, body: { styleDirective } };
  return ask("POST /api/campaign-playbook/:id/assets/:assetId/variants", sent, token, email);
};

export const updateCampaignAsset = (
  token: string,
  email: Email,
  id: string,
  assetId: string,
  body: Payload,
) => ask("PATCH /api/campaign-playbook/:id/assets/:assetId", { id, assetId, body }, token, email);

export const generateCampaignAssetImage = (
  token: string,
  email: Email,
  id: string,
  assetId: string,
) => {
  const name = "POST /api/campaign-playbook/:id/assets/:assetId/image/generate";
  return withRetries(2, 120_000)(name, { id, assetId }, token, email);
};
