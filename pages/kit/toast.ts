import type { ReactNode } from "react";
import { cell } from "#/base/cell";

interface ToastOptions {
  /** A later toast with the same key takes its place. */
  readonly key?: string;
  readonly seconds?: number;
}

export interface Toast extends Required<ToastOptions> {
  readonly tone: "success" | "info" | "warning" | "danger";
  readonly content: ReactNode;
}

export const toasts$ = cell<readonly Toast[]>([]);

let count = 0;

const without = (key: string) => toasts$.peek().filter((shown) => shown.key !== key);

const show =
  (tone: Toast["tone"], usualSeconds: number) =>
  (content: ReactNode, { key = `${++count}`, seconds = usualSeconds }: ToastOptions = {}): void => {
    toasts$.set([...without(key), { key, seconds, tone, content }]);
  };

/** A line that appears at the top of the window and leaves by itself. */
export const toast = {
  success: show("success", 3),
  info: show("info", 3),
  warning: show("warning", 5),
  error: show("danger", 5),
  /** Takes one away that tells of something which is over. */
  close: (key: string): void => toasts$.set(without(key)),
};
