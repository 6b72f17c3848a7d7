import type { UserEmail } from "../records/userProfile";

let localUserEmail: UserEmail | undefined;

/** The e-mail of the last sign-in since the page was opened. */
export const getLocalUserEmail = () => localUserEmail;

export const setLocalUserEmail = (email: UserEmail | undefined) => {
  localUserEmail = email;
};
