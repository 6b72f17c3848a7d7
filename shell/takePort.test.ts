/*
 * Checks with real sockets that takePort takes nothing while another server holds one of the
 * addresses, and succeeds once that server has closed.
 */
import { once } from "node:events";
import { type AddressInfo, createServer } from "node:net";
import { networkInterfaces } from "node:os";
import { expect, test } from "vitest";
import { takePort } from "./takePort";

const here = Object.values(networkInterfaces()).flatMap((addresses = []) => addresses);

// An address that this machine lacks is left out, as the rival server could not listen there.
test.each(["127.0.0.1", "::1"].filter((host) => here.some(({ address }) => address === host)))(
  "a port that another program has at %s is left alone until it is free",
  async (host) => {
    // Port 0 has the system pick a free one.
    const other = createServer().listen(0, host);
    await once(other, "listening");
    const { port } = other.address() as AddressInfo;
    expect(await takePort(port, () => {})).toEqual([]);
    other.close();
    await once(other, "close");
    const servers = await takePort(port, () => {});
    expect(servers.map((server) => (server.address() as AddressInfo).address)).toContain(host);
    for (const server of servers) server.close();
  },
);
