/*
 * Turns HTTP calls into typed procedure calls. The name in the path picks both a contract and a
 * handler; the contract parses the input, the handler gets it with a user id, and the contract
 * parses what comes back. POST takes its input from the JSON body and GET from the query string.
 */
import { chatDataServiceContract, type ProcedureName } from "#/contracts/chat-data/procedures";
import { HttpError } from "../http/http-error";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudRequest, CloudService } from "../service";
import type { Procedures } from "./procedures";

/** What the service offers to everybody, signed in or not. */
const open: readonly string[] = [
  "getOfficialAgent",
  "getPublicAgent",
  "listOfficialAgents",
  "listPromptExamples",
  "listPublicAgents",
] satisfies ProcedureName[];

/** Answers the procedures that the rooms of the cloud give it. What comes in and what goes out must fit the contract. */
export function createChatDataService(procedures: Partial<Procedures>): CloudService {
  const call = (name: string, input: unknown, request: CloudRequest) => {
    const contract = chatDataServiceContract[name as ProcedureName];
    const answer = procedures[name as ProcedureName] as Procedures[ProcedureName] | undefined;
    // The own-property test comes first, so an unknown name ends in a 404 before contract.method
    // is read from undefined, and an inherited name such as "toString" doesn't pass for a
    // procedure.
    if (!Object.hasOwn(chatDataServiceContract, name) || contract.method !== request.method) {
      throw new HttpError(404, `The chat data service has no ${request.method} ${name}`, "NOT_FOUND");
    }
    if (!answer) {
      throw new HttpError(404, `No client calls ${name}, so the local cloud doesn't answer it`, "NOT_FOUND");
    }
    const userId = open.includes(name) ? (request.user?.uid ?? "anonymous") : signedInUser(request).uid;
    const output = answer(contract.input.parse(input) as never, userId);
    // A handler that returns undefined skips output parsing and yields a bare 304.
    return output === undefined ? { status: 304 } : { json: contract.output.parse(output) };
  };

  return createRoutes("chat-data", {
    "POST /rpc/:procedure": async (request, name = "") => call(name, await request.json(), request),
    "GET /rpc/:procedure": (request, name = "") => call(name, Object.fromEntries(request.query), request),
  });
}
