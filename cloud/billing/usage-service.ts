import type { AvailableBalance } from "#/contracts/billing";
import { cutPage } from "../http/page";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudService } from "../service";
import type { Wallets } from "./wallets";

const lotsPerPage = 3;

/** Tells what the users have left. */
export function createUsageService(wallets: Wallets): CloudService {
  return createRoutes("usage", {
    "GET /v1/balance/available": (request) => {
      const lots = wallets.lotsOf(signedInUser(request).uid);
      const { data, next } = cutPage(lots, request.query.get("nextToken"), lotsPerPage);
      return { json: { items: data, nextToken: next } satisfies AvailableBalance };
    },
  });
}
