import { createContext } from "react";

/** Tells that many texts stand together. Long ones that come then cost nothing while they are out of sight. */
export const CrowdedContext = createContext(false);
