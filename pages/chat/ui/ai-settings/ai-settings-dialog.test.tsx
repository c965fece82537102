/*
 * Plays through two visits to the dialog with one store: the first saves changes, the second
 * cancels one. What counts is the store's resulting settings, not what the fields show.
 */
import { fireEvent } from "@testing-library/react";
import { expect, test, vi } from "vitest";
import { MemoryStorage } from "#/base/memory-storage";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AISettingsStore } from "../../data/ai-settings-store";
import { AISettingsDialog } from "./ai-settings-dialog";

test("a message takes what was saved and is switched on, and nothing of what was cancelled", () => {
  const settings = new AISettingsStore(undefined, new MemoryStorage());
  const onClose = vi.fn();
  // Both visits share the store and the onClose mock, so the count of closings runs on from 1 to
  // 2.
  const open = () => renderInEnglish(<AISettingsDialog settings={settings} onClose={onClose} />);

  const first = open();
  fireEvent.click(first.getByRole("switch", { name: "Temperature" }));
  // Emptied on purpose: saving must fall back to the stored number, 0.7, rather than lose it.
  fireEvent.change(first.getByRole("textbox", { name: "Temperature" }), { target: { value: "" } });
  fireEvent.click(first.getByRole("switch", { name: "System Prompt" }));
  fireEvent.change(first.getByPlaceholderText("Enter system prompt..."), { target: { value: "Be brief." } });
  fireEvent.change(first.getByRole("textbox", { name: "Model" }), { target: { value: "" } });
  fireEvent.click(first.getByRole("button", { name: "Save Settings" }));
  // Top P and the output limit were not switched on, so they don't appear. The emptied model still
  // yields a model id.
  const sent = { modelId: "zavik-agent", temperature: 0.7, systemPrompt: "Be brief." };
  expect([settings.$.settings$.value, onClose.mock.calls.length]).toEqual([sent, 1]);
  first.unmount();

  const second = open();
  fireEvent.click(second.getByRole("switch", { name: "Temperature" }));
  fireEvent.click(second.getByRole("button", { name: "Cancel" }));
  // The switch was turned off before cancelling, yet the temperature is still among the settings.
  expect([settings.$.settings$.value, onClose.mock.calls.length]).toEqual([sent, 2]);
  second.unmount();
  settings.dispose();
});
