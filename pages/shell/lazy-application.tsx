import { type ComponentType, useEffect, useState } from "react";
import { fetchUserProfile } from "#/pages/client/user-profile";
import type { ChatLayoutOptions } from "./layout/chat-layout";
import styles from "./lazy-application.module.css";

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

/** Nothing yet, but the window can be moved by it. */
export function BlankPage() {
  return <div className={styles.blank} />;
}
