import { rolldown } from "rolldown";
import type { Plugin } from "vite";

const address = "frames/foreign.html";

/** Writes the document in which content from outside runs. Its scripts stand in it, so that nothing can run before them. */
export function writeForeignPage(): Plugin {
  return {
    name: "write-foreign-page",
    configureServer({ middlewares }) {
      middlewares.use(`/${address}`, (_request, response, next) => {
        response.setHeader("Content-Type", "text/html");
        foreignPage().then((page) => response.end(page), next);
      });
    },
    async generateBundle() {
      this.emitFile({ type: "asset", fileName: address, source: await foreignPage() });
    },
  };
}

async function foreignPage(): Promise<string> {
  const contentScript = JSON.stringify(await scriptOf("serve-content.ts"));
  return `<!doctype html>
<meta charset="utf-8" />
<title>Foreign content</title>
<style>
  html,
  body,
  iframe {
    display: block;
    width: 100%;
    height: 100%;
    margin: 0;
    border: 0;
  }
</style>
<body>
  <script>
${await scriptOf("hold-content.ts", { contentScript })}
  </script>
</body>
`;
}

/** A module with all that it uses, as one script. The bundler writes no end of a script into it. */
async function scriptOf(file: string, define: Record<string, string> = {}): Promise<string> {
  const bundle = await rolldown({
    cwd: import.meta.dirname,
    input: file,
    platform: "browser",
    transform: { define },
  });
  const { output } = await bundle.generate({ format: "iife" });
  await bundle.close();
  return output[0].code;
}
