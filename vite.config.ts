import react from "@vitejs/plugin-react";
import { presetIcons } from "unocss";
import unocss from "unocss/vite";
import { defineConfig } from "vitest/config";
import { compileTexts } from "./texts/compile-texts.ts";

const root = import.meta.dirname;
const rooms = "{base,channel,contracts,texts,host,bridge,pages,cloud,scripts}";

export default defineConfig({
  root: "pages",
  plugins: [
    react(),
    compileTexts(),
    unocss({
      inspector: false, // it opens a port, once per test project
      presets: [presetIcons({ extraProperties: { display: "inline-block", "vertical-align": "-0.125em" } })],
      content: { pipeline: { include: [/\.(tsx?|html)($|\?)/] } }, // by default .ts files are not searched for icon classes
    }),
  ],
  resolve: { alias: { "#": root } },
  css: { modules: { localsConvention: "camelCaseOnly" } },
  build: {
    outDir: "../out/page",
    emptyOutDir: true,
    target: "chrome130",
    reportCompressedSize: false,
    chunkSizeWarningLimit: 5000,
  },
  test: {
    root: ".",
    projects: [
      {
        extends: true,
        test: { name: "unit", root: ".", include: [`${rooms}/**/*.test.ts`], setupFiles: "vitest.setup.ts" },
      },
      {
        extends: true,
        test: {
          name: "view",
          root: ".",
          include: ["pages/**/*.test.tsx"],
          environment: "happy-dom",
          setupFiles: "vitest.setup.ts",
        },
      },
      {
        extends: true,
        test: {
          name: "app",
          root: ".",
          include: ["test/**/*.test.ts"],
          testTimeout: 60_000,
          hookTimeout: 60_000,
          fileParallelism: false,
        },
      },
    ],
  },
});
