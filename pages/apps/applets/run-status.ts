const kinds = new Map<string, "running" | "success" | "failed">([
  ["pending", "running"],
  ["queuing", "running"],
  ["scheduling", "running"],
  ["scheduled", "running"],
  ["running", "running"],
  ["success", "success"],
  ["failed", "failed"],
  ["error", "failed"],
]);

/** What a task's status means for an applet. What was called off, or stands as nobody here knows, is over. */
export function runStatusOf({
  status,
}: {
  readonly status: string;
}): "idle" | "running" | "success" | "failed" {
  return kinds.get(status.toLowerCase()) ?? "idle";
}
