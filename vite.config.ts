import fs from "node:fs";
import react from "@vitejs/plugin-react";
import { presetIcons, transformerDirectives } from "unocss";
import unocss from "unocss/vite";
import type { Plugin } from "vite";
import { defineConfig } from "vitest/config";
import { contentPolicy } from "./contracts/content-policy.ts";
import { type DeploymentSettings, deploymentScript } from "./contracts/deployment.ts";
import { writeForeignPage } from "./pages/frames/write-foreign-page.ts";
import { cutIconSets } from "./pages/kit/icons/cut-icon-sets.ts";
import { compileTexts } from "./texts/compile-texts.ts";

const root = import.meta.dirname;
const rooms = "{base,channel,contracts,texts,host,bridge,pages,cloud,scripts}";

export default defineConfig({
  root: "pages",
  plugins: [
    react(),
    compileTexts(),
    cutIconSets(),
    unocss({
      inspector: false, // it opens a port, once per test project
      presets: [presetIcons({ extraProperties: { display: "inline-block", "vertical-align": "-0.125em" } })],
      transformers: [transformerDirectives()],
      content: { pipeline: { include: [/\.(tsx?|html)($|\?)/] } }, // by default .ts files are not searched for icon classes
    }),
    chooseBackend(),
    serveDeployment(),
    writeForeignPage(),
    paintWithTheme(),
  ],
  resolve: { alias: { "#": root } },
  css: { modules: { localsConvention: "camelCaseOnly" } },
  worker: {
    format: "es",
    // The folder decides which content policy a script gets.
    rolldownOptions: { output: { entryFileNames: "workers/[name]-[hash].js" } },
  },
  build: {
    outDir: "../out/page",
    emptyOutDir: false, // a window that is open may still load a chunk of the former build
    target: "chrome130",
    reportCompressedSize: false,
    chunkSizeWarningLimit: 11_000,
    rolldownOptions: {
      checks: { moduleLevelDirective: false }, // some packages talk to compilers that we don't use
      output: {
        // Otherwise every module that two pages share is a file of its own, and the chat needs 200 of them. Each group
        // takes what its modules import and no earlier one has.
        codeSplitting: {
          groups: [
            { name: "start", tags: ["$initial"] },
            { name: "launcher", test: /app-launcher\.tsx$/ },
            { name: "application", test: /shell.application\.tsx$/ },
            { name: "chat", test: /chat-page\.tsx$/ },
          ],
        },
      },
    },
  },
  test: {
    root: ".",
    expect: { poll: { timeout: 30_000 } },
    silent: "passed-only",
    server: { deps: { inline: [/@iconify-json.*\?/] } }, // our own parts of packages, which Node knows nothing of
    projects: [
      {
        extends: true,
        test: {
          name: "unit",
          root: ".",
          include: [`${rooms}/**/*.test.ts`],
          setupFiles: "vitest.setup.ts",
          isolate: false,
          testTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          name: "view",
          root: ".",
          include: ["pages/**/*.test.tsx"],
          environment: "happy-dom",
          setupFiles: ["vitest.setup.ts", "vitest.view-setup.ts"],
          isolate: false,
          testTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          name: "app",
          root: ".",
          include: ["test/**/*.test.ts"],
          globalSetup: "scripts/build-for-tests.mjs",
          setupFiles: "test/setup.ts",
          isolate: false,
          // Each window keeps about two cores busy, so more of them side by side only take longer.
          maxWorkers: "50%",
          sequence: { groupOrder: 1 },
          // A machine that others use too can be late once. What fails twice is a fault.
          retry: process.env["CI"] ? 1 : 0,
          // Each step has its own limit, and names itself when it passes it.
          testTimeout: 300_000,
        },
      },
    ],
  },
});

/** Tells the pages which table of addresses they begin with; tests choose for themselves. */
function chooseBackend(): Plugin {
  const environment = process.env["KESH_BACKEND_ENV"] ?? "production";
  return {
    name: "choose-backend",
    apply: (_config, { mode }) => mode !== "test",
    config: () => ({ define: { "globalThis.__KESH_BACKEND_ENV__": JSON.stringify(environment) } }),
  };
}

/** The development server answers the deployment settings and the content policy, as the shells do. */
function serveDeployment(): Plugin {
  return {
    name: "serve-deployment",
    apply: (_config, { mode }) => mode === "development",
    configureServer({ middlewares }) {
      const settings = JSON.parse(fs.readFileSync(process.env["DEPLOYMENT"]!, "utf8")) as DeploymentSettings;
      middlewares.use((request, response, next) => {
        const path = new URL(request.url ?? "/", "http://page").pathname;
        // Here workers lie beside the code that starts them.
        const builtPath = path.endsWith(".worker.ts") ? `/workers/${path.split("/").at(-1)}` : path;
        // The server puts a script of its own into the page.
        const policy = contentPolicy(settings, builtPath).replace("script-src 'self'", "$& 'unsafe-inline'");
        response.setHeader("Content-Security-Policy", policy);
        if (path !== "/deployment.js") return next();
        response.setHeader("Content-Type", "text/javascript");
        response.end(deploymentScript(settings));
      });
    },
  };
}

/** Lets the page's own script run before anything is painted: it knows the theme, and has something to show. */
function paintWithTheme(): Plugin {
  return {
    name: "paint-with-theme",
    transformIndexHtml: {
      order: "post",
      handler: (html) => html.replaceAll('<script type="module"', '$& blocking="render"'),
    },
  };
}
