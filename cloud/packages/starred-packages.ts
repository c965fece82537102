/*
 * Keeps, for each user, the names of starred packages in the cloud's state, and answers the routes
 * that list, add and remove them. The routes need a signed-in user, whose id picks the collection,
 * while `of` gives the same live map to other code, such as the search by scope.
 */
import { z } from "zod";
import { type RouteTable, signedInUser } from "../http/routes";
import type { CloudRequest, CloudState } from "../service";

const starSchema = z.object({ packageName: z.string() });

/** The packages that users have starred: a part of the console server. */
export class StarredPackages {
  readonly #state: CloudState;

  constructor(state: CloudState) {
    this.#state = state;
  }

  /** By name, the latest last. */
  of(uid: string): Map<string, true> {
    return this.#state.collection("starred-packages", uid);
  }

  routes(): RouteTable {
    const change = async (request: CloudRequest, isStarred: boolean) => {
      // A body without a string as `packageName` throws here, before the stars are touched.
      const { packageName } = starSchema.parse(await request.json());
      const names = this.of(signedInUser(request).uid);
      // A map keeps the place of a name it already has, so starring twice changes nothing;
      // removing a star and setting it again moves the name to the end.
      if (isStarred) names.set(packageName, true);
      else names.delete(packageName);
      return { json: { success: true } };
    };
    return {
      "GET /api/packages/user/starred": (request) => {
        const names = [...this.of(signedInUser(request).uid).keys()];
        return { json: { data: { data: names.slice(0, Number(request.query.get("limit") ?? 100)) } } };
      },
      "POST /api/packages/star": (request) => change(request, true),
      "POST /api/packages/removeStar": (request) => change(request, false),
    };
  }
}
