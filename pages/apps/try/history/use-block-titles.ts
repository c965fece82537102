/*
 * Asks for the packages of the given tasks and makes a map from manifest to block title. The map
 * is empty at first and replaced as a whole by an answer; a failure leaves it as it was.
 */
import { useEffect, useState } from "react";
import type { CloudTaskRecord } from "#/pages/client/cloud-tasks";
import { fetchPackageRows } from "#/pages/flow/workspace/package-search";
import { useLanguage } from "#/pages/kit/use-translate";
import { taskBlockOf } from "./task-block";

/** What the blocks of tasks are called, by their manifests. */
export function useBlockTitles(tasks: readonly CloudTaskRecord[]): ReadonlyMap<string, string> {
  const language = useLanguage();
  const [titles, setTitles] = useState<ReadonlyMap<string, string>>(new Map());
  // One string lets the effect compare by content: a poll brings new task objects, but the same
  // `a,b` doesn't ask again.
  const names = [...new Set(tasks.flatMap((task) => taskBlockOf(task)?.packageName ?? []))].join(",");
  useEffect(() => {
    if (!names) return undefined;
    const request = new AbortController();
    const { signal } = request;
    fetchPackageRows(names.split(","), { language, signal }).then(
      (rows) => {
        // The keys look like `prints::print`, and a block without a title goes by its name.
        const blocks = rows.flatMap(({ name, blocks: own }) =>
          own.map((block) => [`${name}::${block.name}`, block.title || block.name] as const),
        );
        if (!signal.aborted) setTitles(new Map(blocks));
      },
      (error: unknown) => {
        if (!signal.aborted) console.warn("[task history] the titles of blocks are not known", error);
      },
    );
    return () => request.abort();
  }, [names, language]);
  return titles;
}
