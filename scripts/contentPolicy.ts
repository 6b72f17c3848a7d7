import type { Plugin } from "vite";

/** The shell's own service, which has another port after each start, and what else runs beside it. */
const THIS_MACHINE = "http://localhost:* http://127.0.0.1:*";

/** Built pages say what they may load and run: nothing in a book or in pasted text can add to it. */
export function contentPolicy(): Plugin {
  let content = "";
  return {
    name: "content-policy",
    apply: "build",
    configResolved({ env }) {
      content = writePolicy(env);
    },
    transformIndexHtml: () => [
      {
        tag: "meta",
        attrs: { "http-equiv": "Content-Security-Policy", content },
        injectTo: "head-prepend",
      },
    ],
  };
}

function writePolicy(env: Readonly<Record<string, string | undefined>>): string {
  const service = originOf(env.VITE_API_BASE_URL) ?? THIS_MACHINE;
  const pdfConverter = originOf(env.VITE_PDF_CONVERTER_URL) ?? THIS_MACHINE;
  const services = [...new Set([service, pdfConverter])].join(" ");
  const fontService = originOf(env.VITE_WEB_FONT_SERVICE);
  return [
    "default-src 'none'",
    "script-src 'self'",
    `style-src 'self' 'unsafe-inline' ${fontService ?? ""}`,
    `img-src 'self' data: blob: ${service}`,
    // The style sheets of a font service may name files on other hosts.
    `font-src 'self' ${fontService ? "https:" : ""}`,
    `connect-src 'self' ${services}`,
    "worker-src 'self' blob:",
    "base-uri 'none'",
    "form-action 'none'",
  ]
    .map((rule) => rule.trim())
    .join("; ");
}

const originOf = (address: string | undefined) => (address ? new URL(address).origin : undefined);
