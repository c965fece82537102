// `npm start`: installs and builds what is missing, starts the local cloud and opens the window.
import { build } from "./build.mjs";
import { joinCloud } from "./local-cloud.mjs";
import { openWindow } from "./open-window.mjs";
import { installPackages } from "./packages.mjs";

installPackages();
const [deployment] = await Promise.all([build("cloud").then(joinCloud), build("host", "pages")]);
process.exit(await openWindow(deployment));
