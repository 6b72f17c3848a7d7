import type { UserEmail } from "../records/userProfile";
import { apiRequest } from "../request/apiRequest";
import { withRetries } from "../request/withRetries";
import type { CampaignPlaybook } from "../serviceRequests";

type Payload = Record<string, unknown>;

const ask = withRetries(2, 1000);

export const createCampaignPlaybook = (
  token: string,
  userEmail: UserEmail | undefined,
  manuscriptId: string,
  body: Payload,
) => {
  const options = { method: "POST", params: { id: manuscriptId }, body } as const;
  return ask("/api/campaign-playbook/:id", options, token, userEmail);
};

/** Undefined when the book has no campaign and no analysis to make one from. */
export async function getCampaignPlaybook(
  token: string,
  userEmail: UserEmail | undefined,
  manuscriptId: string,
): Promise<CampaignPlaybook | undefined> {
  const options = { params: { id: manuscriptId } };
  const answer = await ask("/api/campaign-playbook/:id", options, token, userEmail);
  if (answer?.campaign) return answer;
  const analysisCoverage = answer?.analysisCoverage;
  if (!analysisCoverage) return undefined;
  const nothing = { channels: [], assets: [], primitives: [], jobs: [] };
  return { campaign: null, ...nothing, analysisCoverage };
}

export const updateCampaignPlaybook = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
  body: Payload,
) => {
  const options = { method: "PATCH", params: { id: campaignId }, body } as const;
  return ask("/api/campaign-playbook/:id", options, token, userEmail);
};

export const updateCampaignChannels = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
  channels: unknown,
) => {
  const options = { method: "PUT", params: { id: campaignId }, body: { channels } } as const;
  return ask("/api/campaign-playbook/:id/channels", options, token, userEmail);
};

export const generateCampaignPrimitives = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
) => {
  const options = { method: "POST", params: { id: campaignId } } as const;
  return ask("/api/campaign-playbook/:id/generate/primitives", options, token, userEmail);
};

export const generateCampaignAssets = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
) => {
  const path = "/api/campaign-playbook/:id/generate/assets";
  const options = { method: "POST", params: { id: campaignId } } as const;
  return apiRequest(path, options, token, 1, 10_000, userEmail);
};

export const getCampaignJobs = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
) => ask("/api/campaign-playbook/:id/jobs", { params: { id: campaignId } }, token, userEmail);

export const generateCampaignVariants = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
  assetId: string,
  styleDirective: string,
) => {
  const params = { id: campaignId, assetId };
  const options = { method: "POST", params, body: { styleDirective } } as const;
  return ask("/api/campaign-playbook/:id/assets/:assetId/variants", options, token, userEmail);
};

export const updateCampaignAsset = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
  assetId: string,
  body: Payload,
) => {
  const options = { method: "PATCH", params: { id: campaignId, assetId }, body } as const;
  return ask("/api/campaign-playbook/:id/assets/:assetId", options, token, userEmail);
};

export const generateCampaignAssetImage = (
  token: string,
  userEmail: UserEmail | undefined,
  campaignId: string,
  assetId: string,
) => {
  const path = "/api/campaign-playbook/:id/assets/:assetId/image/generate";
  const options = { method: "POST", params: { id: campaignId, assetId } } as const;
  return apiRequest(path, options, token, 2, 120_000, userEmail);
};
