type PageServer = (request: Request) => Promise<Response>;

/** Answers what the window asks for. */
export let servePage: PageServer = async () => Response.error();

export const session = {
  defaultSession: {
    protocol: {
      handle(_scheme: string, answer: PageServer): void {
        servePage = answer;
      },
    },
    /** What is asked for elsewhere, the browser fetches itself. */
    fetch,
    /** Before a browser's page is there, it gets its permissions by name. */
    setPermissionCheckHandler(): void {},
    setPermissionRequestHandler(): void {},
  },
};
