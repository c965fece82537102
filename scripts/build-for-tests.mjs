import { build } from "./build.mjs";

/** Runs before the end-to-end tests, and builds what users get. */
export default function buildForTests() {
  build("host", "pages", "cloud");
}
