/*
 * Checks which error, if any, handleError gives for a value, and which reason wins where several
 * apply. A row holds its case, the schema, the value, the expected error and, where needed, inputs
 * that replace the defaults. The findings of the schema check aren't made up: checkBySchema runs
 * on the same schema and value, and its answer is passed on, or an empty one where there is no
 * schema.
 */
import { expect, test } from "vitest";
import { cell } from "#/base/cell";
import type { Vaultlet } from "#/pages/client/records/vault";
import { checkBySchema } from "../model/schema-check/check-by-schema";
import { handleError } from "./handle-error";

/**
 * The values in the table refer to these two: Custom,db,user names a key of the secret, and
 * mail,Old,2 still finds the credential although that is called Post now.
 */
const vault = {
  items$: cell<readonly Vaultlet[]>([
    {
      kind: "secret",
      id: "1",
      type: "Custom",
      name: "db",
      updatedAt: 0,
      value: [{ key: "user", value: "" }],
    },
    {
      kind: "credential",
      id: "2",
      type: "mail",
      name: "Post",
      updatedAt: 0,
      metadata: { isUserDefined: false },
    },
  ]),
  loading$: cell(false),
};
/**
 * Empty while it loads, which shows that $secretLoading goes before $secretNotSet for the same
 * empty text.
 */
const loadingVault = { items$: cell([]), loading$: cell(true) };

const text = { type: "string" };
const secret = { ...text, contentMediaType: "zavik/secret" };
const credential = { ...text, contentMediaType: "zavik/credential" };
const typeError = { type: "typeError" };
const message = (text: unknown) => ({ type: "validationError", message: text });

// Some rows break several rules at once and so pin the order: a connection hides a broken schema,
// and a missing vault hides that 5 is no text.
test.each([
  ["a connected input has no value of its own", { type: "strin" }, 5, undefined, { isConnected: true }],
  ["without a schema everything is right", undefined, 5, undefined],
  ["a broken schema", { type: "strin" }, 5, message(expect.stringContaining("must be equal"))],
  ["null, where it is allowed", text, null, undefined, { nullable: true }],
  ["null, where it isn't", text, null, typeError],
  ["nobody can tell without a vault", secret, 5, undefined],
  ["an unconnected variable", { contentMediaType: "zavik/var" }, undefined, message("$connectionRequired")],
  ["an unconnected binary", { contentMediaType: "zavik/bin" }, "x", message("$connectionRequired")],
  ["a number for a text", text, 5, typeError],
  ["nothing selected", { enum: [1] }, undefined, typeError],
  ["a secret", secret, "${{ZV_SECRET:Custom,db,user}}", undefined, { vault }],
  ["a lost key of a secret", secret, "Custom,db,key", message("$secretNotFound"), { vault }],
  ["no secret", secret, "", message("$secretNotSet"), { vault }],
  ["a vault that still loads", secret, "", message("$secretLoading"), { vault: loadingVault }],
  ["a credential that was renamed", credential, "mail,Old,2", undefined, { vault }],
  ["a secret for a credential", credential, "Custom,db,1", message("$credentialNotFound"), { vault }],
  ["a lost file", text, "/a", message("$pathNotExists"), { pathExists: false }],
  [
    "what the schema forbids",
    { ...text, maxLength: 1 },
    "ab",
    message(expect.stringContaining("longer than 1")),
  ],
  ["what it allows", { ...text, maxLength: 1 }, "a", undefined],
])("%s: %j with %j", (_case, schema, value, error, more?) => {
  const answer = schema ? checkBySchema({ schema, values: [value], language: "en" }) : {};
  const input = {
    schema,
    value,
    nullable: false,
    isConnected: false,
    vault: undefined,
    pathExists: undefined,
    answer,
  };
  // What a row adds is spread last, so that it replaces the defaults.
  expect(handleError({ ...input, ...more })).toEqual(error);
});
