/** An id that tells when it was made: "req_1767225600000_k3f9x0a2b". */
export const timedId = (kind: string) =>
  `${kind}_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`;
