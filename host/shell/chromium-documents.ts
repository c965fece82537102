import type { DevToolsSession } from "./devtools";

/** Runs a script in every document of what is joined from now on, before any code of its own. */
export function runInEveryDocument(target: DevToolsSession, source: string): void {
  target.on("Target.attachedToTarget", ({ sessionId, targetInfo }) => {
    const part = target.devtools.session(sessionId as string);
    runInEveryDocument(part, source);
    void Promise.all([
      // A frame can lie in a process of its own, which then waits for us.
      part.send("Target.setAutoAttach", {
        autoAttach: true,
        waitForDebuggerOnStart: true,
        flatten: true,
        filter: [{ type: "iframe" }],
      }),
      part.send("Page.enable"),
      part.send("Page.addScriptToEvaluateOnNewDocument", { source, runImmediately: true }),
      targetInfo.type === "iframe" && part.send("Runtime.runIfWaitingForDebugger"),
    ]).catch(() => {}); // closed meanwhile
  });
}
