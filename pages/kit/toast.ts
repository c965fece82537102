import { message } from "antd";
import type { ReactNode } from "react";

interface ToastOptions {
  /** A later toast with the same key takes its place. */
  readonly key?: string;
  readonly seconds?: number;
}

const show =
  (type: "success" | "error" | "info") =>
  (content: ReactNode, { key, seconds }: ToastOptions = {}) =>
    void message.open({ type, content, key, duration: seconds });

/** A line that appears at the top of the window and leaves by itself. */
export const toast = { success: show("success"), error: show("error"), info: show("info") };
