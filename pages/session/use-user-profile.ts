import { createContext, useContext } from "react";
import type { User } from "#/pages/client/records/user";

export const UserProfileContext = createContext<User | undefined>(undefined);

/** Who uses the page: the signed-in user, or on pages that are open to everybody perhaps the guest. */
export function useUserProfile(): User {
  const profile = useContext(UserProfileContext);
  if (!profile) throw new Error("User profile is not available");
  return profile;
}
