import { expect, test } from "vitest";
import type * as foreignDocument from "#/pages/client/foreign-documents/foreign-document";
import { openApp, startTestCloud } from "./open-app";
import { loadPageModule } from "./page-module";

declare const foreign: typeof foreignDocument;

/** Does what pages that agents make do, and tells how it went in its output. */
const madePage = `
  <output></output>
  <button id="name">Name</button>
  <button id="copy">Copy</button>
  <button id="visit">Visit</button>
  <a id="menu" href="https://example.com/menu">Menu</a>
  <form><button>Send</button></form>
  <script>
    const output = document.querySelector("output");
    const on = (id, act) => document.getElementById(id).addEventListener("click", act);
    const saved = () => Object.entries(localStorage).join() + " of " + localStorage.length;
    localStorage.setItem("count", 1);
    localStorage.setItem("length", 2); // a name like any other
    localStorage.theme = "dark";
    sessionStorage.setItem("gone", 1);
    sessionStorage.clear();
    document.cookie = "a=1; path=/";
    document.cookie = "b=2";
    document.cookie = "a=3; secure";
    history.pushState({ step: 2 }, "", "/step/2");
    output.textContent = JSON.stringify([
      saved(), localStorage.getItem("count"), localStorage.getItem("getItem"), localStorage.key(1),
      sessionStorage.length, document.cookie, history.state, confirm("Sure?"), prompt("Early?", "proposal"),
    ]);
    on("name", () => {
      const first = prompt("First name?", "Ann");
      const last = prompt("Last name?");
      output.textContent = first + " " + last;
    });
    on("copy", () => navigator.clipboard.writeText("what it made").then(() => alert("Copied\\nall of it")));
    on("menu", (event) => {
      event.preventDefault();
      output.textContent = "open";
    });
    on("visit", () => open("https://example.com/visited"));
    document.forms[0].addEventListener("submit", () => (output.textContent = "sent"));
  </script>`;

test("a page in an answer has what browsers keep from frames: storage, cookies, dialogs, copying and windows", async () => {
  const { page, shell } = await openApp({ cloud: await startTestCloud() });
  await loadPageModule(page, "pages/client/foreign-documents/foreign-document.ts", "foreign");
  await page.evaluate((html) => {
    document.body.prepend(new foreign.ForeignDocument({ html }, { onMessage() {} }).element);
  }, madePage);
  const content = page.frameLocator("iframe").first().frameLocator("iframe");
  const button = (name: string) => content.getByRole("button", { name, exact: true });
  const output = content.locator("output");
  const said = async () => JSON.parse((await output.textContent())!) as unknown;
  await expect
    .poll(said)
    .toEqual(["count,1,theme,dark of 2", "1", null, "theme", 0, "a=3; b=2", { step: 2 }, true, "proposal"]);

  await button("Name").click();
  await content.getByText("First name?").waitFor();
  await button("OK").click();
  await content.getByRole("textbox").fill("Lee");
  await content.getByText("Last name?").waitFor();
  await button("OK").click();
  await expect.poll(() => output.textContent()).toBe("Ann Lee");

  await button("Copy").click();
  await content.getByText("Copied\nall of it").waitFor();
  await button("OK").click();
  await button("Send").click();
  await expect.poll(() => output.textContent()).toBe("sent");

  await content.getByRole("link").click();
  await expect.poll(() => output.textContent()).toBe("open"); // which is all that this link does
  await button("Visit").click();
  const opened = () => shell.desktop.calls.filter(([name]) => name === "openExternal");
  await expect.poll(opened).toEqual([["openExternal", "https://example.com/visited"]]);
});
