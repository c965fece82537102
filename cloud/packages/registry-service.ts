import { createHash } from "node:crypto";
import type { HandleDef, PackageInfo } from "#/contracts/registry";
import { HttpError } from "../http/http-error";
import { createRoutes } from "../http/routes";
import { inLanguage, type Localized } from "../localized";
import type { CloudService } from "../service";
import { type CataloguePackage, findPackage } from "./catalogue";

/** Describes packages with their blocks. */
export function createRegistryService(): CloudService {
  return createRoutes("registry", {
    "GET /-/zavik/package-info/*/:version": ({ query, headers }, name, version) => {
      const found = findPackage(name);
      if (!found || (version !== "latest" && version !== found.version)) {
        throw new HttpError(404, `NOT_FOUND: ${name}@${version}`, "NOT_FOUND");
      }
      const info = infoOf(found, query.get("lang"));
      const etag = `"${createHash("sha1").update(JSON.stringify(info)).digest("hex")}"`;
      if (headers["if-none-match"] === etag) return { status: 304, headers: { etag } };
      return { json: info, headers: { etag } };
    },
  });
}

function infoOf(found: CataloguePackage, language: string | null): PackageInfo {
  const text = (localized: Localized) => inLanguage(localized, language);
  const handleDefs = (handles: CataloguePackage["blocks"][number]["inputs"]): HandleDef[] =>
    handles.map((each) => ({ handle: each.handle, description: text(each), json_schema: each.schema }));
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
    })),
  };
}
