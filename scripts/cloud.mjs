// `npm run cloud`: the local cloud alone, until it is interrupted.
import { build } from "./build.mjs";
import { cloudArguments } from "./local-cloud.mjs";
import { installPackages } from "./packages.mjs";

installPackages();
await build("cloud", "pages");
process.argv.splice(2, 0, ...cloudArguments);
await import("../out/cloud/main.mjs");
