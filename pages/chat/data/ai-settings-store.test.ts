/*
 * Checks what the settings store makes of stored text, good or bad, and what it writes back when
 * the model changes. Both tests work on storage in memory, and the second shares one between
 * several stores, as windows do.
 */
import { expect, test } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { AISettingsStore } from "./ai-settings-store";

test.each([
  { stored: "no JSON", sent: { modelId: "zavik-agent" }, kept: {} },
  {
    stored: '{"modelId":"","temperature":0.3}',
    sent: { modelId: "zavik-agent" },
    kept: { temperature: 0.3 },
  },
  {
    stored: '{"modelId":"m","temperature":7,"_enable_temperature":true,"topP":"1","_enable_topP":true}',
    sent: { modelId: "m", temperature: 1 },
    kept: { temperature: 1, _enable_temperature: true, _enable_topP: true },
  },
  { stored: '{"modelId":"m","userId":"ann"}', sent: { modelId: "m" }, kept: {} },
  { stored: '{"modelId":"m","userId":"bob"}', sent: { modelId: "zavik-agent" }, kept: {} },
])("of the stored settings $stored a message takes $sent", ({ stored, sent, kept }) => {
  const key = "zavik_chat_ai_settings";
  const storage = new MemoryStorage([[key, stored]]);
  const store = new AISettingsStore("ann", storage);
  // toEqual ignores undefined properties: the topP of "1" is no number and is dropped, though its
  // switch stays on.
  expect(store.$.settings$.value).toEqual(sent);
  store.setModelId("kimi-k2.5");
  // Writing stamps the user's id, so bob's record is replaced by one of ann's, with none of his
  // settings.
  expect(JSON.parse(storage.getItem(key)!)).toEqual({ ...kept, modelId: "kimi-k2.5", userId: "ann" });
});

test("a model that is chosen in one window takes nothing from what another one has set", () => {
  const storage = new MemoryStorage();
  const [first, second] = [new AISettingsStore("ann", storage), new AISettingsStore("ann", storage)];
  first.updatePersistedSettings({ modelId: "m", systemPrompt: "Be brief" });
  // The second store was made before the prompt was set, so it has to read the storage again to
  // keep it.
  second.setModelId("kimi-k2.5");
  const { modelId, systemPrompt } = new AISettingsStore("ann", storage).$.formInitialValues$.peek();
  expect([modelId, systemPrompt]).toEqual(["kimi-k2.5", "Be brief"]);
});
