import { type ComponentType, useEffect, useState } from "react";
import { fetchUserProfile } from "#/pages/client/user-profile";
import { BlankPage } from "./blank-page";
import type { ChatLayoutOptions } from "./layout/chat-layout";

/** Loads what the sign-in can do without. */
export const loadApplication = async () => (await import("./application")).Application;

/** The application once it is loaded. A `Suspense` would hold it back for another third of a second. */
export function LazyApplication(layout: ChatLayoutOptions) {
  const [Application, setApplication] = useState<ComponentType<ChatLayoutOptions>>();
  useEffect(() => {
    void loadApplication().then((loaded) => setApplication(() => loaded));
    // Its first page needs to know this. When it fails, that page says so.
    fetchUserProfile().catch(() => {});
  }, []);
  return Application ? <Application {...layout} /> : <BlankPage />;
}
