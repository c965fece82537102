import { HttpError } from "../http/http-error";
import { createRoutes } from "../http/routes";
import type { CloudService } from "../service";
import { findPackage } from "./catalogue";
import type { CataloguePackage } from "./catalogue-package";

/** Serves the files that packages bring: their read-me texts. */
export function createPackageAssetsService(): CloudService {
  return createRoutes("package-assets", {
    "GET /packages/*/:version/files/package/README.md": (_request, name, version) => {
      const found = findPackage(name, version);
      if (!found) throw new HttpError(404, `There is no file of ${name}@${version}`, "NOT_FOUND");
      return { body: readmeOf(found), headers: { "content-type": "text/markdown; charset=utf-8" } };
    },
  });
}

function readmeOf({ title, description, blocks }: CataloguePackage): string {
  const chapters = blocks.map((block) => {
    const inputs = block.inputs.map((input) => `- \`${input.handle}\`: ${input.en}`);
    return `## ${block.title.en}\n\n${block.description.en}\n\n${inputs.join("\n")}\n`;
  });
  return [`# ${title.en}\n\n${description.en}\n`, ...chapters].join("\n");
}
