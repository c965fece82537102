import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import path from "node:path";
import { onTestFinished } from "vitest";
import { type Cloud, startCloud } from "./start-cloud";

export interface TestCloud extends Cloud {
  /** Sets what the cloud does wrong, as README.md lists it, and answers what it has to tell. */
  readonly fault: (name: string, settings: object) => Promise<unknown>;
}

/** A cloud of the test's own, without any state unless it gets the folder of an earlier one. */
export async function startTestCloud(folder = temporaryFolder(), webPages?: string): Promise<TestCloud> {
  const cloud = await startCloud({ folder, webPages });
  onTestFinished(() => cloud.close());
  return Object.assign(cloud, {
    fault: async (name: string, settings: object) => {
      const response = await fetch(`${cloud.controlURL}/faults/${name}`, {
        method: "POST",
        body: JSON.stringify(settings),
      });
      if (!response.ok) throw new Error(await response.text());
      return response.json();
    },
  });
}

/** Goes with the end of the test. */
export function temporaryFolder(): string {
  const folder = mkdtempSync(path.join(tmpdir(), "zavik-ai-"));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}
