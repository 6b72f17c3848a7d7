/*
 * Takes over https for the default session: the page's own origin is answered from the built
 * folder, or from the development server where there is one, and other origins go on to the
 * network. One list decides both permission handlers.
 */
import { join } from "node:path";
import { session } from "electron";
import { developmentUrl } from "../developmentUrl";
import { PAGE_ORIGIN, PAGE_PERMISSIONS } from "../pageAddress";
import { headersOf, serveFolder, serveFrom } from "../pageFiles";
import { SHELL_FOLDER } from "../shellFolder";

/** Gives the window what it asks for at the page's address, and the page its permissions. */
export function answerForPage(): void {
  const { defaultSession } = session;
  const readFile = developmentUrl
    ? serveFrom(developmentUrl)
    : serveFolder(join(SHELL_FOLDER, "..", "dist"));
  defaultSession.protocol.handle("https", async (request) => {
    const { origin, pathname, search } = new URL(request.url);
    // Without the bypass, this fetch would come back to the same handler without end.
    if (origin !== PAGE_ORIGIN)
      return defaultSession.fetch(request, { bypassCustomProtocolHandlers: true });
    const { status, type, body } = await readFile(pathname + search);
    return new Response(body, { status, headers: headersOf(type, "'self'") });
  });
  // Checks are answered at once, requests through a callback, so each needs its handler.
  defaultSession.setPermissionCheckHandler((_page, name) => PAGE_PERMISSIONS.includes(name));
  defaultSession.setPermissionRequestHandler((_page, name, answer) =>
    answer(PAGE_PERMISSIONS.includes(name)),
  );
}
