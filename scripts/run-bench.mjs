/*
 * Runs the module named by the first argument if a parent process listens, and exits once the
 * result is sent.
 */
import { pathToFileURL } from "node:url";

const { run } = await import(pathToFileURL(process.argv[2]).href);
process.send?.(await run(), () => process.exit());
