import { lazy, Suspense } from "react";
import type { ChatLayoutOptions } from "./layout/chat-layout";
import styles from "./lazy-application.module.css";

/** Loads what the sign-in can do without. */
export const loadApplication = () => import("./application");

const Loaded = lazy(async () => ({ default: (await loadApplication()).Application }));

export function LazyApplication(layout: ChatLayoutOptions) {
  return (
    <Suspense fallback={<BlankPage />}>
      <Loaded {...layout} />
    </Suspense>
  );
}

/** Nothing yet, but the window can be moved by it. */
export function BlankPage() {
  return <div className={styles.blank} />;
}
