/*
 * Answers a posted audio clip with one fixed sentence, in the language that the request's browser
 * asks for. The clip has to fit the schema, but its sound plays no part in the answer.
 */
import { z } from "zod";
import { HttpError } from "./http/http-error";
import { createRoutes } from "./http/routes";
import { browserLanguage } from "./http/small-page";
import { inLanguage } from "./localized";
import type { Clock, CloudService } from "./service";

const clipSchema = z.object({
  user: z.object({ uid: z.string() }),
  audio: z.object({ data: z.base64() }),
  request: z.object({ model_name: z.string(), enable_itn: z.boolean(), enable_punc: z.boolean() }),
});

const heard = { en: "Draw a quiet harbour at dusk, please.", zh: "请画一座黄昏时分安静的港口。" };

/** Hears the same sentence in every clip, after the time that a real one takes. */
export function createSpeechService(clock: Clock): CloudService {
  return createRoutes("speech", {
    "POST /": async (request) => {
      const { user } = clipSchema.parse(await request.json());
      // The header has to repeat the uid of the body; a request that lacks it ends here, before
      // the wait.
      if (request.headers["x-api-request-id"] !== user.uid) {
        throw new HttpError(400, "X-Api-Request-Id must name the user", "BAD_REQUEST");
      }
      await clock.wait(900);
      return { json: { result: { text: inLanguage(heard, browserLanguage(request)) } } };
    },
  });
}
