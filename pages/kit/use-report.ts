import { useCallback } from "react";
import { failureOf, failureText } from "#/pages/client/failure-text";
import { toast } from "./toast";
import { useTranslate } from "./use-translate";

export interface ReportTexts {
  /** Is said when it has been done. */
  readonly done?: string | undefined;
  /** Is said when it has failed; by default what the failure itself has to tell. It can be made of that. */
  readonly failed?: string | ((reason: string) => string) | undefined;
  /** Of the message that it has failed. */
  readonly failureKey?: string;
}

/** Answers whether the work has been done. */
export type Report = (work: () => Promise<unknown>, texts?: ReportTexts) => Promise<boolean>;

/** For what may fail, and may go on beside other work of its kind: says how it went. */
export function useReport(): Report {
  const t = useTranslate();
  return useCallback(
    async (work, { done, failed, failureKey } = {}) => {
      try {
        await work();
        if (done) toast.success(done);
        return true;
      } catch (error) {
        console.warn("[action] it failed", error);
        const text =
          typeof failed === "string"
            ? failureOf(error, failed, t)
            : (failed ?? String)(failureText(error, t));
        toast.error(text, failureKey === undefined ? {} : { key: failureKey });
        return false;
      }
    },
    [t],
  );
}
