/** Called often during long work, so that the process can hear others in between. */
export type TakeTurns = () => Promise<void> | undefined;
