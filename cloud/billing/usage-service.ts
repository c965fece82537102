import type { AvailableBalance } from "#/contracts/billing";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudService } from "../service";
import type { Wallets } from "./wallets";

const lotsPerPage = 3;

/** Tells what the users have left. */
export function createUsageService(wallets: Wallets): CloudService {
  return createRoutes("usage", {
    "GET /v1/balance/available": (request) => {
      const lots = wallets.lotsOf(signedInUser(request).uid);
      const start = Number(request.query.get("nextToken") ?? 0);
      const end = start + lotsPerPage;
      const page: AvailableBalance = {
        items: lots.slice(start, end),
        nextToken: end < lots.length ? String(end) : undefined,
      };
      return { json: page };
    },
  });
}
