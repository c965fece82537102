import { useEffect, useState } from "react";
import { LruMap } from "#/base/lru-map";
import { isTaskUnfinished, type CloudTaskResult } from "#/pages/client/cloud-tasks";
import { followCloudTask } from "#/pages/client/follow-cloud-task";

interface CloudTaskState {
  /** The newest that is known of the task. */
  readonly result?: CloudTaskResult | undefined;
  /** Why there is nothing newer. */
  readonly failure?: unknown;
}

/** What was heard last, so that a view that opens again begins with it and leaves ended tasks alone. */
const heard = new LruMap<string, CloudTaskResult>(200);

/** How a task on the cloud stands, as long as the view is open. */
export function useCloudTask(taskId: string): CloudTaskState {
  const [news, setNews] = useState<CloudTaskState & { readonly taskId: string }>();
  useEffect(() => {
    const known = heard.get(taskId);
    if (known && !isTaskUnfinished(known)) return;
    const view = new AbortController();
    const fail = (failure: unknown) => {
      if (view.signal.aborted) return;
      console.warn("[cloud tasks] the task can't be followed for now", taskId, failure);
      setNews({ taskId, result: heard.get(taskId), failure });
    };
    followCloudTask(taskId, {
      signal: view.signal,
      retryable: () => true, // a task that was refused or not found may be there a moment later
      onAnswer(result) {
        heard.set(taskId, result);
        setNews({ taskId, result });
      },
      onFailure: fail,
    }).catch(fail);
    return () => view.abort();
  }, [taskId]);
  return news?.taskId === taskId ? news : { result: heard.get(taskId) };
}
