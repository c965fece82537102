import { expect, test } from "vitest";
import { routes } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";

test("in a browser every page opens by its address, and signs a guest in if it must", async () => {
  const cloud = await startTestCloud();
  const app = await openApp({ cloud });
  // A window without the application's bridge and cookies is a browser like any other.
  const page = await app.page.context().browser()!.newPage();
  const open = (path: string) => page.goto(cloud.settings.webAppURL + path);
  // Pages that take the whole window show the way back in the place of the user.
  const user = page
    .getByText(/^(Alex Morgan|Back to chat)$/)
    .filter({ visible: true })
    .first();

  await open(routes.chat);
  await page.getByRole("button", { name: "Login" }).waitFor();
  // These stand outside the layout, and do something at once.
  const others: string[] = [routes.signIn, routes.launcher, routes.credentialCallback];
  for (const route of [routes.billing, ...Object.values(routes)]) {
    if (others.includes(route)) continue;
    const path = route.replaceAll(/:\w+/g, "some");
    await open(path);
    await user.waitFor();
    const faults = await page.getByText(/^(Page Not Found|Something went wrong)/).count();
    expect({ path, faults }).toEqual({ path, faults: 0 });
    // Of workflows that nobody has, the page leads to those that there are.
    const shown = route === routes.webIdeProject ? routes.webIde : path;
    await expect.poll(() => new URL(page.url()).pathname).toBe(shown);
  }

  await cloud.fault("answer", { path: "/v1/users/profile", times: 100, status: 503 });
  await page.reload();
  await page.getByText("Cannot connect").waitFor();
  await cloud.fault("answer", { times: 0 });
  await page.getByRole("button", { name: "Retry" }).click();
  await user.waitFor();

  const application = "**/assets/application-*.js";
  await page.route(application, (request) => request.abort());
  await page.reload();
  const refresh = page.getByRole("link", { name: "Refresh page" });
  await refresh.waitFor();
  await page.unroute(application);
  await refresh.click();
  await user.waitFor();
});
