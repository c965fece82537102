import type { Read, Reader } from "#/base/read-fields";
import type { GetProcedureName, ProcedureInput, ProcedureName } from "#/contracts/chat-data/procedures";
import { backendEndpoints } from "./endpoints";
import { procedureReaders } from "./records/procedures";
import { fetchJson, type RequestOptions } from "./request";

type Readers = typeof procedureReaders;
type ProcedureAnswer<Name extends keyof Readers> = Read<Readers[Name]>;

/** Calls a procedure of the chat data service by its name. */
export type CallProcedure = <Name extends keyof Readers>(
  name: Name,
  input: ProcedureInput<Name>,
) => Promise<ProcedureAnswer<Name>>;

/** These carry their input in the address, all others in the body. */
const gets: Readonly<Record<GetProcedureName, true>> = {
  getProjectFiles: true,
  getProjectFilesWithVersion: true,
  listPromptExamples: true,
};

/** These bring what people have written, and are given up when no answer comes. How often each is sent in all. */
const saves: Partial<Record<ProcedureName, number>> = {
  updateApplet: 2,
  // It may have arrived: whoever sends it finds out before it goes out again.
  updateProjectFiles: 1,
};

/** Calls the chat data service as the signed-in user. A failure tells the status that was answered. */
export const callProcedure: CallProcedure = async <Name extends keyof Readers>(
  name: Name,
  input: ProcedureInput<Name>,
) => {
  try {
    const [url, options] = requestOf(name, input);
    return await fetchJson(url, procedureReaders[name] as Reader<ProcedureAnswer<Name>>, options);
  } catch (error) {
    console.error("ChatDataService Error:", error);
    throw error;
  }
};

function requestOf(name: ProcedureName, input: object): [url: string, options?: RequestOptions] {
  const url = `${backendEndpoints.chatDataServiceURL.replace(/\/$/, "")}/${name}`;
  if (!Object.hasOwn(gets, name)) {
    const body = JSON.stringify(input);
    const tries = saves[name];
    const isSave = tries !== undefined;
    return [
      url,
      {
        method: "POST",
        body,
        onlyReads: isSave || /^(get|list)/.test(name),
        tries,
        // It outlives the page, which may be about to go. Browsers carry no more than 64 KB in this way.
        keepalive: isSave && body.length < 20_000,
      },
    ];
  }
  const query = new URLSearchParams();
  for (const [key, value] of Object.entries(input)) if (value !== undefined) query.set(key, String(value));
  return [`${url}?${query}`];
}
