import path from "path";
import { fileURLToPath } from "url";

/** The folder of the checkout. */
export const root = path.join(path.dirname(fileURLToPath(import.meta.url)), "..");
