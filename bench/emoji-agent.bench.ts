/*
 * Measures the JavaScript heap in use after a start with one pinned agent, once with an emoji as
 * its icon and once with an empty icon. The two starts run one after the other, and each closes
 * its page before it answers.
 */
import { TestClient } from "#/cloud/chat/test-client";
import type { BenchRow } from "./bench-row";
import { openForUser } from "./open-for-user";

/** What an emoji as an agent's icon holds for the window's life, beside an agent without one. */
export async function run(): Promise<BenchRow[]> {
  const ours = await heapWith(":twemoji:grinning-face:");
  return [
    {
      measure: "heap after a start with an emoji agent",
      ours,
      baseline: await heapWith(""),
      unit: "MB",
      bar: 1.2,
    },
  ];
}

async function heapWith(icon: string): Promise<number> {
  const { page, close } = await openForUser(async (cloud) => {
    const client = await TestClient.signIn(cloud);
    const texts = { name: "Poet", description: "Writes poems", prompt: "You are a poet" };
    await client.procedure("createAgent", {
      agentId: "poet",
      icon,
      chatTools: [],
      startMessages: [],
      ...texts,
    });
    await client.procedure("setPinnedAgents", { agentIds: ["poet"] });
    client.close();
  });
  const agent = page.getByRole("button", { name: "Poet" }).first();
  // With an icon, an svg that is still empty doesn't count: something must be inside it. Without
  // one the button is enough.
  await (icon ? agent.locator("svg > *").first() : agent).waitFor({ state: "attached" });
  await page.waitForLoadState("networkidle");
  const devtools = await page.context().newCDPSession(page);
  // Uncollected garbage would otherwise count as used and blur the comparison.
  await devtools.send("HeapProfiler.collectGarbage");
  const { usedSize } = await devtools.send("Runtime.getHeapUsage");
  await close();
  // From bytes to MB: 52,428,800 / 1,048,576 is 50.
  return usedSize / 2 ** 20;
}
