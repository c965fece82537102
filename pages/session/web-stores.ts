import { SharedStores } from "#/base/shared-stores";
import type { WebStore } from "./web-store";

/** The stores of the user who is here, by the user's id. */
export const webStores = new SharedStores<WebStore>();
