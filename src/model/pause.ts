/** Without a length, until the tasks that wait already are done. */
export const pause = (ms = 0) => new Promise<void>((resolve) => setTimeout(resolve, ms));
