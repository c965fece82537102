/*
 * Turns a failure of npm into advice for the user. The disk and the cache folder are tested first,
 * and only then does the error code from npm's output choose the advice.
 */
import fs from "node:fs";
import os from "node:os";
import path from "node:path";
import { root } from "./root.mjs";

const roomForPackages = 100 * 1024 * 1024;

/**
 * The first match counts. A code such as SELF_SIGNED_CERT_IN_CHAIN passes the first pattern, which
 * is bound to the beginning, and meets the second.
 */
const causes = [
  {
    codes: /^(ECONN|ETIMEDOUT|ENOTFOUND|EAI_|ENETUNREACH|EHOSTUNREACH|EPIPE|ERR_SOCKET)/,
    advice: "This needs a network, or the proxy that npm's settings name; then start again.",
  },
  {
    codes: /CERT|UNABLE_TO_VERIFY/,
    advice:
      "Your network shows a certificate that Node doesn't know. Name its file in the variable NODE_EXTRA_CA_CERTS; then start again.",
  },
];

/** Tells in a sentence why npm has failed, and what helps, from what it wrote with `--json`. */
export function explainFailure(output) {
  const { bavail, bsize } = fs.statfsSync(root);
  // With blocks of 4096 bytes, 25,600 free ones are just enough.
  if (bavail * bsize < roomForPackages) return "The disk is full. Please make room; then start again.";
  const cache = process.env.npm_config_cache ?? path.join(os.homedir(), ".npm");
  if (!canWrite(cache)) {
    const variable = process.platform === "win32" ? "USERPROFILE" : "HOME";
    return `npm can't write to ${cache}. Name another home folder in the variable ${variable}; then start again.`;
  }
  const { code = "", summary = "" } = errorIn(output);
  // An empty or unknown code matches no cause, which leaves the general advice.
  const { advice = "Please start again. If that doesn't help, delete the folder node_modules before." } =
    causes.find(({ codes }) => codes.test(code)) ?? {};
  return `${summary && `npm says: ${summary.trim()}\n`}${advice}`;
}

function errorIn(output) {
  try {
    return JSON.parse(output).error ?? {};
  } catch {
    return {}; // some failures of npm end it before it writes
  }
}

function canWrite(folder) {
  try {
    // Creates a missing folder, as a first start may have none; an existing one raises no error.
    fs.mkdirSync(folder, { recursive: true });
    fs.accessSync(folder, fs.constants.W_OK);
    return true;
  } catch {
    return false;
  }
}
