import { resolve } from "node:path";
import { contentPolicy } from "#/contracts/content-policy";
import { deploymentScript, type DeploymentSettings } from "#/contracts/deployment";
import type { User } from "#/contracts/users";
import { answerFile, pathWithin } from "../http/files";
import { HttpError } from "../http/http-error";
import { createRoutes } from "../http/routes";
import type { CloudRequest, CloudResponse, CloudService } from "../service";
import type { Accounts } from "./accounts";
import { signInPage } from "./sign-in-page";

interface WebApplicationOptions {
  readonly accounts: Accounts;
  readonly settings: DeploymentSettings;
  /** The folder of the pages' build. */
  readonly webPages: string | undefined;
  /** Somebody new has come with an invitation. */
  readonly onInvited: (code: string, user: User) => void;
}

/** The pages as they run in a browser, and the sign-in that they need there. */
export function createWebApplication({
  accounts,
  settings,
  webPages,
  onInvited,
}: WebApplicationOptions): CloudService {
  /** Back to where the browser came from, if that is one of our pages. */
  const targetOf = (redirect: string | null) => {
    const target = redirect ?? "/";
    const url = new URL(URL.canParse(target, settings.webAppURL) ? target : "/", settings.webAppURL);
    return settings.pageOrigins.includes(url.origin) ? url.href : settings.webAppURL;
  };

  const signIn = (user: User, target: string): CloudResponse => ({
    status: 303,
    headers: { "set-cookie": accounts.signIn(user), location: target },
  });

  const servePage = async (request: CloudRequest): Promise<CloudResponse> => {
    if (!webPages)
      throw new HttpError(404, "The cloud was started without the pages' web build", "NOT_FOUND");
    // What a browser navigates to is a route of the pages, which they tell apart themselves, or a frame in one.
    const isRoute = request.headers.accept?.includes("text/html") && !request.path.startsWith("/frames/");
    const path = isRoute ? "/index.html" : request.path;
    const file = await answerFile(pathWithin(resolve(webPages), path), request);
    return {
      ...file,
      headers: {
        ...file.headers,
        "content-security-policy": contentPolicy(settings, path),
        // The names of the former change with their content.
        "cache-control": /^\/(assets|workers)\//.test(path)
          ? "public, max-age=31536000, immutable"
          : "no-cache",
        // It shows a key to the account. Whoever has opened the page mustn't close or lead it away once it was copied.
        ...(request.path === "/chat/connect" && { "cross-origin-opener-policy": "same-origin" }),
      },
    };
  };

  return createRoutes("web-application", {
    "GET /deployment.js": () => ({
      headers: { "content-type": "text/javascript" },
      body: deploymentScript(settings),
    }),

    "GET /sign-in": (request) => {
      const redirect = request.query.get("redirect");
      const isNew = request.query.get("mode") === "signup";
      const nextUser = isNew ? undefined : accounts.nextUser;
      // A click on "Login" needs no second one. Whoever is sent here although signed in wants to be somebody else.
      if (redirect !== null && !request.user && nextUser) return signIn(nextUser, targetOf(redirect));
      return signInPage(request, accounts.users, targetOf(redirect));
    },

    "POST /sign-in": async (request) => {
      const form = new URLSearchParams((await request.bytes()).toString());
      const nickname = form.get("nickname")?.trim();
      const user = nickname ? accounts.create(nickname) : accounts.find(form.get("uid") ?? "");
      if (!user) throw new HttpError(400, "Pick a user or give a name", "BAD_REQUEST");
      const code = request.query.get("register_invite_code");
      if (nickname && code) onInvited(code, user);
      return signIn(user, targetOf(form.get("redirect")));
    },

    "GET /": servePage,
    "GET /*": servePage,
  });
}
