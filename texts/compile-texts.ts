import { rolldown } from "rolldown";
import type { Plugin } from "vite";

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
        const bundle = await rolldown({ input: id });
        const { output } = await bundle.generate();
        const module = await import(`data:text/javascript,${encodeURIComponent(output[0].code)}`);
        for (const file of await bundle.watchFiles) this.addWatchFile(file);
        await bundle.close();
        // Parsing JSON is quicker than running a long object literal.
        return `export default JSON.parse(${JSON.stringify(JSON.stringify(module.default))})`;
      },
    },
  };
}
