/*
 * Answers the details of one package at one version, with its texts in the language that the
 * query's `lang` asks for. The package comes from the catalogue, is mapped to the contract's
 * shape, and gets the addresses of its read-me texts, which follow the routes of the package
 * assets service. A hash over the finished answer serves as its ETag, so a client that already has
 * the same answer gets a 304 without a body.
 */
import { createHash } from "node:crypto";
import type { DeploymentSettings } from "#/contracts/deployment";
import type { HandleDef, PackageInfo } from "#/contracts/registry";
import { HttpError } from "../http/http-error";
import { createRoutes } from "../http/routes";
import { inLanguage, type Localized } from "../localized";
import type { CloudService } from "../service";
import { findPackage } from "./catalogue";
import type { Block, CataloguePackage } from "./catalogue-package";

/** Describes packages with their blocks. */
export function createRegistryService({ endpoints }: DeploymentSettings): CloudService {
  return createRoutes("registry", {
    "GET /-/zavik/package-info/*/:version": ({ query, headers }, name, version) => {
      const found = findPackage(name, version);
      if (!found) {
        throw new HttpError(404, `NOT_FOUND: ${name}@${version}`, "NOT_FOUND");
      }
      // This path has to match the routes in `createPackageAssetsService`; a change to one side
      // alone leaves clients with addresses that answer 404.
      const folder = `${endpoints.PROD.packageAssetsURL}/packages/${found.name}/${found.version}/files/package`;
      const readmeUrl = `${folder}/README.md`;
      const readmeLocalizedUrl = inLanguage(
        { en: readmeUrl, zh: `${folder}/README.zh-CN.md` },
        query.get("lang"),
      );
      const info = { ...infoOf(found, query.get("lang")), readmeUrl, readmeLocalizedUrl };
      // The hash covers the whole answer after translation, so another language or a changed
      // address gives another tag. The quotes belong to the tag, as HTTP wants them.
      const etag = `"${createHash("sha1").update(JSON.stringify(info)).digest("hex")}"`;
      // Compares the header as one whole string: a list of several tags, or a tag marked as weak,
      // doesn't match and gets the full answer with status 200.
      if (headers["if-none-match"] === etag) return { status: 304, headers: { etag } };
      return { json: info, headers: { etag } };
    },
  });
}

function infoOf(found: CataloguePackage, language: string | null): PackageInfo {
  const text = (localized: Localized) => inLanguage(localized, language);
  // Inputs and outputs share this mapping. A handle carries its description as `en` and `zh` on
  // itself, which is why the whole handle goes to `text`.
  const handleDefs = (handles: Block["inputs"]) =>
    handles.map(
      (each) =>
        ({
          handle: each.handle,
          description: text(each),
          json_schema: each.schema,
          value: each.value,
          nullable: each.nullable,
        }) as HandleDef,
    );
  return {
    packageName: found.name,
    packageVersion: found.version,
    title: text(found.title),
    description: text(found.description),
    icon: found.icon,
    blocks: found.blocks.map((block) => ({
      type: "task",
      blockName: block.name,
      title: text(block.title),
      description: text(block.description),
      icon: block.icon,
      inputHandleDefs: handleDefs(block.inputs),
      outputHandleDefs: handleDefs(block.outputs),
      additionalInputs: block.takesMoreInputs,
      executorName: "python",
    })),
  };
}
