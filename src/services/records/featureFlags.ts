/** What the service has switched on. */
export interface FeatureFlags {
  codexEnabled: boolean;
  quilldeskEnabled: boolean;
  engineSelectionEnabled: boolean;
  characterChatEnabled: boolean;
  /** Nobody has an account yet: whoever signs in gets one. */
  firstSignIn?: boolean;
}
