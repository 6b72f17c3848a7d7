let localUserEmail: string | undefined;

/** The e-mail of the last sign-in since the page was opened. */
export const getLocalUserEmail = () => localUserEmail;

export const setLocalUserEmail = (email: string | undefined) => {
  localUserEmail = email;
};
