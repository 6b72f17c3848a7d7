import { type ApiRequestOptions, apiRequest } from "../request/apiRequest";
import { pathSegment } from "../request/pathSegment";

type Payload = Record<string, unknown>;

export const createCampaignPlaybook = async (
  token: string,
  userEmail: string | undefined,
  manuscriptId: string,
  body: Payload,
) => ask(token, userEmail, [manuscriptId], { method: "POST", body });

interface CampaignPlaybook {
  campaign: unknown;
  channels: unknown[];
  assets: unknown[];
  primitives: unknown[];
  jobs: unknown[];
  analysisCoverage?: unknown;
}

/** Undefined when the book has no campaign and no analysis to make one from. */
export async function getCampaignPlaybook(
  token: string,
  userEmail: string | undefined,
  manuscriptId: string,
): Promise<CampaignPlaybook | undefined> {
  const answer = await ask<CampaignPlaybook>(token, userEmail, [manuscriptId]);
  if (answer?.campaign) return answer;
  const analysisCoverage = answer?.analysisCoverage;
  if (!analysisCoverage) return undefined;
  const nothing = { channels: [], assets: [], primitives: [], jobs: [] };
  return { campaign: null, ...nothing, analysisCoverage };
}

export const updateCampaignPlaybook = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
  body: Payload,
) => ask(token, userEmail, [campaignId], { method: "PATCH", body });

export const updateCampaignChannels = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
  channels: unknown,
) => ask(token, userEmail, [campaignId, "channels"], { method: "PUT", body: { channels } });

export const generateCampaignPrimitives = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
) => ask(token, userEmail, [campaignId, "generate", "primitives"], { method: "POST" });

export const generateCampaignAssets = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
) => ask(token, userEmail, [campaignId, "generate", "assets"], { method: "POST" }, 1, 10_000);

export const getCampaignJobs = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
) => ask(token, userEmail, [campaignId, "jobs"]);

export const generateCampaignVariants = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
  assetId: string,
  styleDirective: string,
) => {
  const options = { method: "POST", body: { styleDirective } };
  return ask(token, userEmail, [campaignId, "assets", assetId, "variants"], options);
};

export const updateCampaignAsset = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
  assetId: string,
  body: Payload,
) => ask(token, userEmail, [campaignId, "assets", assetId], { method: "PATCH", body });

export const generateCampaignAssetImage = async (
  token: string,
  userEmail: string | undefined,
  campaignId: string,
  assetId: string,
) => {
  const path = [campaignId, "assets", assetId, "image", "generate"];
  return ask(token, userEmail, path, { method: "POST" }, 2, 120_000);
};

const ask = <Answer = unknown>(
  token: string,
  userEmail: string | undefined,
  path: string[],
  options: ApiRequestOptions = {},
  retries = 2,
  delay = 1000,
) => {
  const endpoint = ["/api/campaign-playbook", ...path.map(pathSegment)].join("/");
  return apiRequest<Answer>(endpoint, options, token, retries, delay, userEmail);
};
