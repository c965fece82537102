import { build } from "./build.mjs";

/** Runs before the end-to-end tests, whoever starts them. */
export default () => build("host", "pages");
