// `npm run cloud`: the local cloud alone, until it is interrupted.
import { build } from "./build.mjs";
import { cloudArguments } from "./local-cloud.mjs";

build("cloud", "pages");
process.argv.splice(2, 0, ...cloudArguments());
const program = "../out/cloud/main.mjs";
await import(program);
