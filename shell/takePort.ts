import { createServer, type RequestListener, type Server } from "node:http";
import { listen } from "./listen";

/** Where browsers look for "localhost". Whoever held one of them would get some of the author's visits. */
const ADDRESSES = ["127.0.0.1", "::1"];
/** What a machine says that has no such address, and so nobody there. */
const MISSING_ADDRESS = ["EADDRNOTAVAIL", "EAFNOSUPPORT"];

/** Serves browsers on this machine at all its addresses, or at none where another program has one of them. */
export async function takePort(port: number, listener: RequestListener): Promise<Server[]> {
  const servers: Server[] = [];
  for (const host of ADDRESSES) {
    const server = createServer(listener);
    const failure = await listen(server, { port, host });
    if (!failure) servers.push(server);
    else if (!MISSING_ADDRESS.includes(failure.code ?? "")) {
      for (const taken of servers) taken.close();
      return [];
    }
  }
  return servers;
}
