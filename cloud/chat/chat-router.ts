/*
 * Wires the chat service together and takes WebSocket upgrades for it. Streams, turns, methods and
 * faults are made once and shared by all sockets, while each accepted upgrade gets a
 * ChatConnection of its own. The set of open connections lets a workflow change reach every socket
 * of its user, and the answers kept per page outlive a single socket.
 */
import { WebSocketServer } from "ws";
import { createRoutes, signedInUser } from "../http/routes";
import type { ProjectFiles } from "../projects/project-files";
import { changeWorkflow } from "../projects/workflow-assistant";
import type { CloudContext, CloudService } from "../service";
import { ChatConnection } from "./chat-connection";
import { createChatMethods } from "./chat-methods";
import { ChatStreams } from "./chat-streams";
import { PageAnswers } from "./page-answers";
import { SocketFaults } from "./socket-faults";
import { Turns } from "./turns";

/** Connects clients with the chat service behind it. */
export function createChatRouter(context: CloudContext, projectFiles: ProjectFiles): CloudService {
  const server = new WebSocketServer({ noServer: true });
  const faults = new SocketFaults(context.control, () => {
    for (const socket of server.clients) socket.terminate();
  });
  // Passed as a function, so the number is read when it is needed instead of being fixed here.
  const streams = new ChatStreams(context, () => faults.replayableEvents);
  const turns = new Turns(context, streams);
  const connections = new Set<ChatConnection>();
  const methods = createChatMethods(context, streams, turns, (userId, projectId, message) => {
    const upsert = changeWorkflow(projectFiles.textsOf(userId, projectId), message);
    // The files are stored before anybody is told, so a client that reads them on the notification
    // finds the new texts.
    projectFiles.update(userId, { projectId, upsert });
    for (const { user, tell } of connections)
      if (user.uid === userId) tell("projectFilesUpdated", { projectId });
  });
  // Keyed by user and session, such as "u1/s1", so a page that reconnects with the same sessionId
  // finds its earlier answers. Sockets of one user without a sessionId share the key ending in
  // "null".
  const answersOfPages = new Map<string, PageAnswers>();

  return {
    ...createRoutes("chat-router", {}),

    upgrade(request, socket, head) {
      const { pathname, searchParams } = new URL(`http://cloud${request.url}`);
      const user = context.userOf(request);
      // The path is judged before the user, so a wrong path gives 404 even when nobody is signed
      // in. The fault is asked only once both are fine, and then the answer is 503.
      const refusal = pathname !== "/ws" ? "404 Not Found" : user ? undefined : "401 Unauthorized";
      if (!user || refusal || faults.refusesConnection()) {
        socket.end(`HTTP/1.1 ${refusal ?? "503 Service Unavailable"}\r\nConnection: close\r\n\r\n`);
        return;
      }
      server.handleUpgrade(request, socket, head, (webSocket) => {
        const page = `${user.uid}/${searchParams.get("sessionId")}`;
        const answers = answersOfPages.get(page) ?? new PageAnswers();
        answersOfPages.set(page, answers);
        const connection = new ChatConnection(user, webSocket, answers, {
          methods,
          streams,
          faults,
          clock: context.clock,
        });
        connections.add(connection);
        webSocket.on("close", () => connections.delete(connection));
        // A client that was told of no resuming will not ask for what it followed before.
        if (faults.isUnknown("chat.resumeStream"))
          streams.running(user.uid).forEach((id) => connection.follow(id));
      });
    },

    dispose() {
      // Turns end before the sockets close. Each client gets half a second to finish the closing
      // handshake, and unref keeps that timer from holding the process open.
      turns.dispose();
      for (const client of server.clients) {
        client.close(1001);
        setTimeout(() => client.terminate(), 500).unref(); // it may be gone without a word
      }
    },
  };
}

/** Tells which part of the chat service a client should ask for. There is only one. */
export function createPodAllocator(): CloudService {
  return createRoutes("pod-allocator", {
    "GET /route": (request) => ({ json: { data: `pod-${signedInUser(request).uid}` } }),
  });
}
