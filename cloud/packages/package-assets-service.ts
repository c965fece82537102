/*
 * Answers two read-me addresses for each package, one in English and one in Chinese, with Markdown
 * put together on request. The route's wildcard and version go to the catalogue; a package that
 * isn't found ends as a 404, and a found one is turned into text from its own title, description
 * and blocks. Nothing is read from disk or kept between requests.
 */
import { HttpError } from "../http/http-error";
import { createRoutes } from "../http/routes";
import type { Localized } from "../localized";
import type { CloudRequest, CloudService } from "../service";
import { findPackage } from "./catalogue";
import type { CataloguePackage } from "./catalogue-package";

/** Serves the files that packages bring: their read-me texts. */
export function createPackageAssetsService(): CloudService {
  return createRoutes("package-assets", {
    "GET /packages/*/:version/files/package/README.md": readme("en"),
    "GET /packages/*/:version/files/package/README.zh-CN.md": readme("zh"),
  });
}

/**
 * Called once for each route while the table is built; the handler it returns keeps the language,
 * so the two routes differ in nothing else.
 */
function readme(language: keyof Localized) {
  return (_request: CloudRequest, name: string, version: string) => {
    const found = findPackage(name, version);
    if (!found) throw new HttpError(404, `There is no file of ${name}@${version}`, "NOT_FOUND");
    return { body: readmeOf(found, language), headers: { "content-type": "text/markdown; charset=utf-8" } };
  };
}

function readmeOf({ title, description, blocks }: CataloguePackage, language: keyof Localized): string {
  const chapters = blocks.map((block) => {
    const inputs = block.inputs.map((input) => `- \`${input.handle}\`: ${input[language]}`);
    return `## ${block.title[language]}\n\n${block.description[language]}\n\n${inputs.join("\n")}\n`;
  });
  // Each piece ends with a line break and the join adds another, which leaves the blank line that
  // Markdown wants before a heading.
  return [`# ${title[language]}\n\n${description[language]}\n`, ...chapters].join("\n");
}
