import { type Plugin, runnerImport } from "vite";

/**
 * Runs the modules of `languages/` while building, so that the page gets a plain table of one language instead of the
 * sources with both.
 */
export function compileTexts(): Plugin {
  return {
    name: "compile-texts",
    load: {
      filter: { id: /\/texts\/languages\/[\w-]+\.ts$/ },
      async handler(id) {
        const { module, dependencies } = await runnerImport<{ default: object }>(id);
        for (const file of dependencies) this.addWatchFile(file);
        // Parsing JSON is quicker than running a long object literal.
        return `export default JSON.parse(${JSON.stringify(JSON.stringify(module.default))})`;
      },
    },
  };
}
