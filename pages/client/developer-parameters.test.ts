/*
 * Feeds stored JSON texts to `readDeveloperParameters` and checks which folder and whether a proxy
 * comes out. Storage and build mode are passed in, so neither the browser nor the build decides
 * the result.
 */
import { expect, test } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { readDeveloperParameters } from "./developer-parameters";

test.each([
  { stored: '{"storagePath":"/mine","chatProxy":true}', isDevelopment: true, path: "/mine", hasProxy: true },
  {
    stored: '{"storagePath":"/mine","chatProxy":true}',
    isDevelopment: false,
    path: "/mine",
    hasProxy: false,
  },
  { stored: '{"storagePath":"","chatProxy":0}', isDevelopment: true, path: undefined, hasProxy: false },
  { stored: "[1]", isDevelopment: true, path: undefined, hasProxy: false },
])("$stored, in development: $isDevelopment", ({ stored, isDevelopment, path, hasProxy }) => {
  const storage = new MemoryStorage([["DEV_ZV_PARAMS", stored]]);
  const { storagePath, proxy } = readDeveloperParameters(storage, isDevelopment);
  // An `undefined` path stands for the default folder, and the proxy is checked only for presence.
  expect([storagePath, !!proxy]).toEqual([path ?? "/zavik-driver/zavik-storage", hasProxy]);
});
