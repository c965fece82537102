// `npm start`: installs and builds what is missing, starts the local cloud and opens the window.
import { build } from "./build.mjs";
import { joinCloud } from "./local-cloud.mjs";
import { openWindow } from "./open-window.mjs";

build("cloud", "host", "pages");
process.exit(await openWindow(await joinCloud()));
