/*
 * Builds a function that replaces places of the form {{name argument}} in a script's text. The
 * name picks a filler that draws on the question, the scripts or the settings, and the returned
 * function runs the replacement once, or twice where places are nested.
 */
import type { DeploymentSettings } from "#/contracts/deployment";
import { pictureAddress } from "./pictures";
import { languageOf, type Question, type ReplyScripts } from "./reply-scripts";

/** Fills what scripts leave open, such as {{input}}: see the list in the cloud's README. */
export function fillPlaces(
  question: Question,
  scripts: ReplyScripts,
  settings: DeploymentSettings,
): (text: string) => string {
  // Made once for each returned function, so every {{turn}} it fills carries the same id.
  const turn = crypto.randomUUID();
  const places = new Map<string, (argument: string) => string>([
    ["input", () => question.text],
    ["rest", (otherwise) => question.text.trim().replace(/^\S+\s*/, "") || otherwise],
    ["turn", () => turn],
    ["sample", (file) => `${settings.endpoints.PROD.cloudStoragePublicDomain}/samples/${file}`],
    ["suggestions", (kind) => scripts.suggestions(kind, languageOf(question))],
    [
      "picture",
      (argument) => {
        // "red fox 640x480" gives the name "red fox", the width 640 and the height 480; "640x480"
        // alone leaves the name empty.
        const [, name = "", width, height] = /^(.*?) ?(\d+)x(\d+)$/.exec(argument) ?? [];
        return pictureAddress(settings, `${question.text} ${name}`, Number(width), Number(height));
      },
    ],
  ]);
  const fillInner = (text: string) =>
    text.replaceAll(/\{\{(\w+) ?([^{}]*)\}\}/g, (whole, name: string, argument: string) => {
      const fill = places.get(name);
      // An unknown name stays as written, which lets {{answers}} through for the reply player to
      // fill.
      return fill ? fill(argument) : whole;
    });
  // One place may stand within another.
  return (text) => fillInner(/\{\{[^}]*\{\{/.test(text) ? fillInner(text) : text);
}
