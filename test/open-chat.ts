import { openApp, startTestCloud } from "./open-app";

/** Opens a new conversation, whose answers come at once. */
export async function openChat() {
  const cloud = await startTestCloud();
  await cloud.fault("pace", { factor: 100 });
  const app = await openApp({ cloud, user: "alex" });
  return { cloud, ...app, answer: app.page.getByRole("region", { name: "Chat", exact: true }) };
}
