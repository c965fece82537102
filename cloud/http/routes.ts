import type { User } from "#/contracts/users";
import type { CloudRequest, CloudResponse, CloudService } from "../service";
import { HttpError } from "./http-error";

type Handler = (request: CloudRequest, ...parts: string[]) => Promise<CloudResponse> | CloudResponse;

/**
 * Handlers by "METHOD /path". In a path ":word" stands for one segment and "*" for one or more; the handler gets what
 * stood there. The first route that fits answers.
 */
export type RouteTable = Record<string, Handler>;

export function createRoutes(name: string, table: RouteTable): CloudService {
  const routes = Object.entries(table).map(([route, handler]) => {
    const [method = "", path = ""] = route.split(" ");
    const pattern = path.replaceAll(/[.]/g, "\\.").replaceAll(/:\w+/g, "([^/]+)").replaceAll("*", "(.+)");
    return { method, pattern: new RegExp(`^${pattern}$`), handler };
  });
  return {
    name,
    handle(request) {
      for (const { method, pattern, handler } of routes) {
        const match = method === request.method && pattern.exec(request.path);
        if (match) return handler(request, ...match.slice(1).map(decodeURIComponent));
      }
      throw new HttpError(404, `The ${name} service has no ${request.method} ${request.path}`, "NOT_FOUND");
    },
  };
}

export function signedInUser(request: CloudRequest): User {
  if (!request.user) throw new HttpError(401, "Nobody is signed in", "UNAUTHORIZED");
  return request.user;
}

/** Stands where a service will be: whoever needs it sees at once what is missing. */
export function createMissingService(name: string): CloudService {
  return {
    name,
    handle() {
      throw new HttpError(501, `The local cloud has no ${name} service yet`, "NOT_IMPLEMENTED");
    },
  };
}
