/*
 * Offers the user's tasks over HTTP: creating and listing them, asking for results, and pausing or
 * resuming the queue. The tasks themselves are kept by CloudTasks; each request works out anew how
 * they stand at that moment, so no route has to wait for a task or update it. Each route looks
 * only at the tasks of the signed-in user.
 */
import {
  type CloudTaskDashboard,
  CloudTaskInput,
  type CloudTaskPage,
  type CloudTaskRecord,
  type CloudTaskResult,
} from "#/contracts/cloud-tasks";
import { HttpError } from "../http/http-error";
import { cutPage } from "../http/page";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudContext, CloudRequest, CloudService } from "../service";
import { recordOf } from "./cloud-task";
import { CloudTasks, type FilesOf } from "./cloud-tasks";

const tasksPerPage = 20;

/** What came of a task is told to those who ask for its result. */
const listed = ({ resultData: _data, error: _error, ...record }: CloudTaskRecord): CloudTaskRecord => record;

/** Runs blocks for the user: with the course of real tasks, and with their results where the cloud can work them out. */
export function createCloudTaskService(context: CloudContext, filesOf: FilesOf): CloudService {
  const tasks = new CloudTasks(context, filesOf);
  // Keeps the order of the tasks, the oldest first, which the list and the latest tasks below
  // build on.
  const recordsOf = (request: CloudRequest): CloudTaskRecord[] =>
    [...tasks.of(signedInUser(request).uid).values()].map((task) => recordOf(task, context.clock.now()));

  return createRoutes("cloud-tasks", {
    "POST /v3/users/me/tasks": async (request) => {
      const { taskID } = tasks.add(signedInUser(request).uid, CloudTaskInput.parse(await request.json()));
      return { json: { taskID } };
    },

    "GET /v3/users/me/tasks": (request) => {
      const type = request.query.get("workload");
      const own = tasks.of(signedInUser(request).uid);
      // The record doesn't carry the type, so it is looked up in the task itself. Without a
      // workload in the query, all tasks stay.
      const found = recordsOf(request).filter(
        ({ taskID }) => type === null || own.get(taskID)?.type === type,
      );
      // Reversed before it is cut, so that the first page holds the newest 20 tasks.
      const { data, next } = cutPage(found.toReversed(), request.query.get("nextToken"), tasksPerPage);
      return { json: { tasks: data.map(listed), nextToken: next } satisfies CloudTaskPage };
    },

    "GET /v3/users/me/tasks/latest": (request) => {
      const records = recordsOf(request);
      // The answer follows the order of the ids in the query. An id without a task adds nothing:
      // asking for two, of which one has run, gives one record.
      const latest = request.query.getAll("workloadIDs").flatMap((workloadID) => {
        return records.findLast((record) => record.workloadID === workloadID) ?? [];
      });
      return { json: latest.map(listed) };
    },

    "GET /v3/users/me/tasks/:task/result": (request, taskID) => {
      const { uid } = signedInUser(request);
      // Nobody creates the task that a reply of the chat shows: it begins when the client first asks for it.
      if (taskID.startsWith("reply-") && !tasks.of(uid).has(taskID)) {
        const block = {
          packageName: "image-studio",
          packageVersion: "latest",
          blockName: "remove-background",
        };
        // The task is kept under the id that was asked for, so the next request finds it and its
        // course goes on. At the default pace of the queue, the first answer is "queuing" with
        // progress 0.
        tasks.add(uid, { type: "serverless", ...block }, taskID);
      }
      const record = recordsOf(request).find((each) => each.taskID === taskID);
      // Another user's task ends here too, as the search covers only the user's own.
      if (!record) throw new HttpError(404, `There is no task ${taskID}`, "NOT_FOUND");
      const { status, progress, resultData, error } = record;
      return { json: { status, progress, resultData, error } satisfies CloudTaskResult };
    },

    "GET /v3/users/me/dashboard": (request) => {
      const statuses = recordsOf(request).map((record) => record.status);
      const running = statuses.filter((status) => status === "running").length;
      // What neither runs nor has ended counts as queuing, which includes "scheduling" and
      // "scheduled". With three past tasks and one that waits, that is 4 - 0 - 3 = 1.
      const ended = statuses.filter((status) => status === "success" || status === "failed").length;
      const paused = tasks.isPaused(signedInUser(request).uid);
      const dashboard: CloudTaskDashboard = {
        count: { running, queuing: statuses.length - running - ended },
        pause: { paused, canResume: paused },
      };
      return { json: dashboard };
    },

    "POST /v3/users/me/pause": (request) => {
      tasks.pause(signedInUser(request).uid);
      return { json: { success: true } };
    },

    "POST /v3/users/me/resume": (request) => {
      tasks.resume(signedInUser(request).uid);
      return { json: { success: true } };
    },
  });
}
