import { once } from "node:events";
import type { IncomingMessage, Server, ServerResponse } from "node:http";
import type { Socket } from "node:net";
import { Readable } from "node:stream";
import { buffer } from "node:stream/consumers";
import { pipeline } from "node:stream/promises";
import { setTimeout as sleep } from "node:timers/promises";
import { promisify } from "node:util";
import { gunzip } from "node:zlib";
import { z } from "zod";
import type { CloudContext, CloudResponse, CloudService } from "../service";
import { type AnswerFault, type AnswerFaults, answerInstead, sendSpoiled } from "./answer-faults";
import { HttpError } from "./http-error";

interface Surroundings {
  /** Pages that may read the answers and send their cookies. */
  readonly pageOrigins: readonly string[];
  readonly faults: AnswerFaults;
  readonly userOf: CloudContext["userOf"];
  readonly save: () => void;
}

/**
 * What all services have in common: the rules for pages of other origins, faults, errors, and saving before answering.
 * The answer ends the service and drops whoever is connected.
 */
export function serve(
  server: Server,
  service: CloudService,
  surroundings: Surroundings,
): () => Promise<void> {
  const sockets = new Set<Socket>();
  server.on("connection", (socket) => {
    sockets.add(socket);
    socket.once("close", () => sockets.delete(socket));
  });
  server.on("request", (request, response) => {
    answer(service, surroundings, request, response).catch((error: unknown) => {
      if (!hasHungUp(error)) console.error(`[cloud] ${request.method} ${request.url} broke off`, error);
      response.destroy();
    });
  });
  server.on("upgrade", (request, socket, head) => {
    socket.on("error", () => {}); // the client has gone
    if (service.upgrade && isForUs(request) && isWelcome(request, surroundings.pageOrigins)) {
      service.upgrade(request, socket, head);
    } else {
      socket.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n");
    }
  });
  return async () => {
    service.dispose?.();
    server.close();
    for (const socket of sockets) socket.destroy();
    await once(server, "close");
  };
}

/**
 * Opens the servers on this machine only, at ports that follow each other or at free ones. They open in turn, so that
 * one of two clouds gets all ports, and the first server last: who reaches it reaches all.
 */
export async function listen(servers: readonly Server[], basePort?: number): Promise<void> {
  for (const [index, server] of [...servers.entries()].toReversed()) {
    server.listen(basePort === undefined ? 0 : basePort + index, "127.0.0.1");
    await once(server, "listening");
  }
  // Clients may have been waiting at fixed ports. Nobody has heard what they asked, so they ask again.
  for (const server of servers) server.closeAllConnections();
}

async function answer(
  service: CloudService,
  { pageOrigins, faults, userOf, save }: Surroundings,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { headers } = request;
  if (!isForUs(request)) {
    response.writeHead(403).end("The cloud answers to 127.0.0.1 and localhost only");
    return;
  }
  response.setHeader("Vary", "Origin");
  if (headers.origin && pageOrigins.includes(headers.origin)) {
    response.setHeader("Access-Control-Allow-Origin", headers.origin);
    response.setHeader("Access-Control-Allow-Credentials", "true");
    response.setHeader("Access-Control-Expose-Headers", "ETag, Content-Length, Content-Range, Content-Type");
  }
  if (request.method === "OPTIONS") {
    response.writeHead(204, preflightHeaders).end();
    return;
  }

  const { pathname: path, searchParams: query } = new URL(`http://cloud${request.url}`);
  // Node leaves out the body of an answer to HEAD.
  const method = request.method === "HEAD" ? "GET" : (request.method ?? "GET");
  const fault = faults.take(service.name, method, path);
  if (fault) await sleep(fault.delay);

  const ask = async () => {
    if (method !== "GET" && !isWelcome(request, pageOrigins)) {
      throw new HttpError(403, `Pages of ${headers.origin} may not use this service`, "FORBIDDEN");
    }
    let body: Promise<Buffer> | undefined;
    const bytes = () => (body ??= bodyOf(request));
    const json = async () => parseJson(await bytes());
    return service.handle({ method, path, query, headers, user: userOf(request), bytes, json });
  };
  const answered = (fault && answerInstead(fault)) ?? (await ask().catch(refusal));
  save();
  await send(response, answered, fault);
}

const preflightHeaders = {
  "Access-Control-Allow-Methods": "GET, HEAD, POST, PUT, PATCH, DELETE",
  "Access-Control-Allow-Headers": [
    "Authorization, Content-Type, X-Api-Request-Id, If-None-Match, Range, Content-MD5",
    "X-Oss-Date, X-Oss-User-Agent, X-Oss-Security-Token, X-Oss-Copy-Source, X-Oss-Forbid-Overwrite",
  ].join(", "),
  "Access-Control-Max-Age": "600",
};

async function send(
  response: ServerResponse,
  { status = 200, headers, json, body = "" }: CloudResponse,
  fault: AnswerFault | undefined,
): Promise<void> {
  const content = json === undefined ? body : JSON.stringify(json);
  response.statusCode = status;
  if (json !== undefined) response.setHeader("Content-Type", "application/json");
  if (!(content instanceof Readable)) response.setHeader("Content-Length", Buffer.byteLength(content));
  for (const [name, value] of Object.entries({ ...headers, ...fault?.headers })) {
    if (value === null) response.removeHeader(name);
    else response.setHeader(name, value);
  }
  if (fault) await sendSpoiled(response, content, fault);
  else if (content instanceof Readable) await pipeline(content, response);
  else response.end(content);
}

/**
 * A site can bind its own name to this machine, and its pages then count as ours. Nobody else can have a name below
 * "localhost", where each bucket has its own.
 */
function isForUs({ headers: { host = "" } }: IncomingMessage): boolean {
  return /^(127\.0\.0\.1|([\w-]+\.)*localhost)(:\d+)?$/i.test(host);
}

/** Browsers name the page that sends a request; other programs don't. A service's own pages may always ask it. */
function isWelcome({ headers: { origin, host } }: IncomingMessage, pageOrigins: readonly string[]): boolean {
  return origin === undefined || origin === `http://${host}` || pageOrigins.includes(origin);
}

async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const bytes = await buffer(request);
  return request.headers["content-encoding"] === "gzip" ? promisify(gunzip)(bytes) : bytes;
}

function parseJson(bytes: Buffer): unknown {
  try {
    return JSON.parse(bytes.toString()) as unknown;
  } catch {
    throw new HttpError(400, "The body is not JSON", "BAD_REQUEST");
  }
}

function refusal(error: unknown): CloudResponse {
  if (error instanceof z.ZodError) return refusal(new HttpError(400, z.prettifyError(error), "BAD_REQUEST"));
  if (!(error instanceof HttpError) && !hasHungUp(error)) console.error("[cloud] a service failed", error);
  const { status, message, code } =
    error instanceof HttpError ? error : new HttpError(500, `The local cloud failed: ${String(error)}`);
  return { status, json: { message, code, success: false } };
}

/** The client closed the connection, which it may at any time. */
function hasHungUp(error: unknown): boolean {
  const { code } = error as NodeJS.ErrnoException;
  return code === "ECONNRESET" || code === "ERR_STREAM_PREMATURE_CLOSE";
}
