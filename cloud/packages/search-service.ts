/*
 * Answers searches for packages, for skills within packages and for public agents. Package routes
 * read the catalogue in memory, narrow it by the query, and turn what is left into rows in the
 * language asked for; agents come from the chat data service by a call within the process. Paged
 * lists are filtered before they are cut, so a page fills up with matches. A switch can lengthen
 * the plain list of packages with invented ones, which the starred, maintained and skill searches
 * leave out.
 */
import { z } from "zod";
import type { AgentRecord } from "#/contracts/chat-data/agent";
import type { AgentPage, PackagePage, PackageRow, SkillPackageHit } from "#/contracts/search";
import { officialTeam } from "../accounts/accounts";
import { HttpError } from "../http/http-error";
import { cutPage } from "../http/page";
import { createRoutes, signedInUser } from "../http/routes";
import { inLanguage, type Localized } from "../localized";
import type { CloudRequest, CloudService, Control } from "../service";
import { catalogue, findPackage } from "./catalogue";
import type { CataloguePackage } from "./catalogue-package";
import type { StarredPackages } from "./starred-packages";

/** Small enough that the list of packages has a second page. */
const packagesPerPage = 6;

/** Finds packages, skills, and the public agents that the chat's data service keeps. */
export function createSearchService(
  chatData: CloudService,
  control: Control,
  stars: StarredPackages,
): CloudService {
  // Lives in this closure, not in the saved state. Each use of the switch replaces the list, so
  // `add: 0` takes the invented packages away again.
  let invented: readonly CataloguePackage[] = [];
  control.fault("packages", z.strictObject({ add: z.int().nonnegative() }), ({ add }) => {
    invented = Array.from({ length: add }, (_, index) => inventPackage(index + 1));
  });

  const publicAgents = async (request: CloudRequest): Promise<AgentRecord[]> => {
    const input = { lang: request.query.get("lang") ?? undefined, limit: 100 };
    // The spread passes on the caller's user and headers, while method, path and body are
    // replaced: the incoming request is a GET, but the procedure expects a POST with its input as
    // JSON.
    const answer = await chatData.handle({
      ...request,
      method: "POST",
      path: "/rpc/listPublicAgents",
      json: async () => input,
    });
    return answer.json as AgentRecord[];
  };

  return createRoutes("search", {
    "GET /v1/agents": async (request) => {
      const { query } = request;
      // The search runs here over the agents that came back, and at most 100 were asked for; the
      // procedure itself isn't told about `q`.
      const found = (await publicAgents(request)).filter((agent) =>
        holds(query.get("q"), [agent.name, agent.description]),
      );
      return { json: cutPage(found, query.get("next"), Number(query.get("size") ?? 20)) satisfies AgentPage };
    },

    "GET /v1/packages": ({ query }) => {
      // With invented packages a page holds 100 rows, otherwise 6. With `add: 250`, the first page
      // is thus a long list in itself.
      return {
        json: pageOf([...catalogue, ...invented], query, invented.length > 0 ? 100 : packagesPerPage),
      };
    },

    "GET /v1/packages/-/scope": (request) => {
      const { uid } = signedInUser(request);
      // Without the parameter this is `[""]`, which names neither scope, so the answer is an empty
      // page rather than all packages.
      const scopes = (request.query.get("scopes") ?? "").split(",");
      // One filter with an "or" lists a package once, even when the user both maintains and
      // starred it.
      const own = catalogue.filter(
        ({ name, maintainer }) =>
          (scopes.includes("maintaining") && maintainer === uid) ||
          (scopes.includes("starred") && stars.of(uid).has(name)),
      );
      return { json: pageOf(own, request.query) };
    },

    "GET /v1/packages/-/batch": ({ query }) => {
      // A name that isn't found becomes an empty array, which `flatMap` drops, so one unknown name
      // doesn't fail the batch. The rows keep the order of the names.
      const found = (query.get("names") ?? "").split(",").flatMap((name) => findPackage(name) ?? []);
      return { json: { data: found.map((each) => rowOf(each, query)) } satisfies PackagePage };
    },

    "GET /v1/packages/-/skills-search": ({ query }) => {
      // The text counts as one phrase, spaces included, while keywords are split at commas. Empty
      // parts go, since an empty word would match each package and raise its score.
      const words = [query.get("text") ?? "", ...(query.get("keywords") ?? "").split(",")].filter(Boolean);
      const found = catalogue.flatMap((each): SkillPackageHit[] => {
        // The share of words found in the package: one of two words gives 0.5. Without words the
        // divisor is 1 instead of 0, so the score is 0 and not NaN.
        const score = words.filter((word) => holds(word, wordsOf(each))).length / Math.max(words.length, 1);
        // Packages without `skillApplies` never show up. A score of 0 excludes the others only
        // when there were words to look for, so a search without words lists them all.
        if (!each.skillApplies || (words.length > 0 && score === 0)) return [];
        return [
          {
            packageName: each.name,
            packageVersion: each.version,
            title: each.title.en,
            description: each.description.en,
            when: each.skillApplies.en,
            score: query.get("showScore") === "true" ? score : undefined,
          },
        ];
      });
      // The hits are cut in the order of the catalogue; the score decides whether a package is in,
      // not where it stands.
      return { json: { data: found.slice(0, Number(query.get("size") ?? 20)) } };
    },

    "GET /v1/packages/*": ({ query }, name) => {
      const found = findPackage(name);
      if (!found) throw new HttpError(404, `There is no package "${name}"`, "NOT_FOUND");
      return { json: rowOf(found, query) };
    },
  });
}

function pageOf(
  packages: readonly CataloguePackage[],
  query: URLSearchParams,
  size = packagesPerPage,
): PackagePage {
  const found = packages.filter((each) => holds(query.get("q"), wordsOf(each)));
  const { data, next } = cutPage(found, query.get("next"), size);
  return { data: data.map((each) => rowOf(each, query)), next };
}

/** One of many, to see what long lists do. */
function inventPackage(number: number): CataloguePackage {
  const name = `sample-${number}`;
  const title = { en: `Sample ${number}`, zh: `示例 ${number}` };
  // Copies one of the catalogue's first five packages: number 1 takes index 1, number 5 takes
  // index 0. The catalogue must hold at least five for the `!` to be true. Name and title come
  // after the spread, so that they replace the copied ones.
  return { ...catalogue[number % 5]!, name, title };
}

function holds(search: string | null, words: readonly (string | undefined)[]): boolean {
  // A missing or blank search becomes an empty string, which is part of any string, so it lets
  // through whatever has at least one text.
  const wanted = search?.trim().toLowerCase() ?? "";
  return words.some((word) => word?.toLowerCase().includes(wanted));
}

function wordsOf({ name, title, description, blocks }: CataloguePackage): string[] {
  // Both languages are searched whatever `lang` says, so a Chinese word finds a package whose row
  // is then shown in English. Descriptions of blocks aren't searched.
  const texts: Localized[] = [title, description, ...blocks.map((block) => block.title)];
  return [name, ...texts.flatMap(({ en, zh }) => [en, zh])];
}

/**
 * Package lists, batches and single lookups share this row. The update time becomes milliseconds
 * since the epoch, a package without a maintainer is given to the official team, and platforms
 * travel as a JSON string, or not at all when the package names none.
 */
function rowOf(found: CataloguePackage, query: URLSearchParams): PackageRow {
  const text = (localized: Localized) => inLanguage(localized, query.get("lang"));
  return {
    name: found.name,
    version: found.version,
    displayName: text(found.title),
    description: text(found.description),
    icon: found.icon,
    visibility: "public",
    isTemplate: false,
    downloadCount: found.downloads,
    updateTime: Date.parse(found.updatedAt),
    maintainerIds: [found.maintainer ?? officialTeam.uid],
    blocks: found.blocks.map((block) => ({
      name: block.name,
      title: text(block.title),
      description: text(block.description),
      icon: block.icon,
      type: "task",
    })),
    extra: { platform: found.platforms && JSON.stringify(found.platforms) },
  };
}
