/*
 * Takes one subflow through the Run panel in a real page, from missing inputs to a copied result.
 * The subflow has no nodes and hands each input straight to an output of the same name, so the
 * result shows exactly what the panel has sent. The test fills one field for nearly every kind of
 * schema, lets the first run fail and starts the second without touching a field. At the end it
 * fetches the uploaded files by the addresses in the result.
 */
import { writeFileSync } from "node:fs";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { stringify } from "yaml";
import { TestClient } from "#/cloud/chat/test-client";
import { temporaryFolder } from "#/cloud/test-cloud";
import { webIdeProjectPath } from "#/pages/client/routes";
import { openApp, startTestCloud } from "./open-app";
import { typingField } from "./typing-field";

/**
 * The value of "times" starts below its minimum, so there is an error to show besides the missing
 * name. "constructor" is also a property that every plain object inherits, so a careless lookup by
 * handle would find a function there.
 */
const inputs = [
  { handle: "name", description: "Who is greeted", json_schema: { type: "string" } },
  { handle: "times", json_schema: { type: "integer", minimum: 2 }, value: 1 },
  { handle: "loud", json_schema: { type: "boolean" } },
  { handle: "size", json_schema: { enum: [1, 2], "ui:options": { labels: ["Small", "Large"] } } },
  { handle: "picture", json_schema: { type: "string", "ui:widget": "file" } },
  { handle: "photos", json_schema: { type: "string", "ui:widget": "dir" } },
  { handle: "notes", json_schema: { type: "array", items: { type: "string", "ui:widget": "file" } } },
  { handle: "constructor", json_schema: { type: "object" } },
  { group: "More", collapsed: true },
  { handle: "key", json_schema: { contentMediaType: "zavik/secret", type: "string" } },
  {
    handle: "card",
    json_schema: {
      type: "string",
      "ui:widget": "save",
      "ui:options": { filters: [{ name: "Cards", extensions: ["pdf", "png"] }] },
    },
  },
];
/**
 * The group entry has no handle and falls out, as flatMap drops an empty list: 11 entries give 10
 * names.
 */
const names = inputs.flatMap(({ handle }) => handle ?? []);
const subflow = {
  inputs_def: inputs,
  outputs_def: names.map((handle) => ({ handle })),
  outputs_from: names.map((handle) => ({ handle, from_flow: [{ input_handle: handle }] })),
};

test("a subflow is run with inputs of many kinds: it fails once, keeps them, and gives its result", async () => {
  const cloud = await startTestCloud();
  // Puts two files into the folder that is picked for "photos" later. The space and the "#" in the
  // name work only if the address is encoded, as a bare "#" would end its path.
  await cloud.fault("user-files", { add: ["photos/lake #.jpg"], count: 2 });
  const client = await TestClient.signIn(cloud);
  // Registered at once, so the client is closed even when a later step fails.
  onTestFinished(() => client.close());
  const projectId = "tea";
  await client.procedure("createProject", { projectId, name: "Tea" });
  await client.procedure("updateProjectFiles", {
    projectId,
    upsert: {
      "/app/workspace/subflows/greet/subflow.zv.yaml": stringify(subflow),
      "/app/workspace/subflows/other/subflow.zv.yaml": stringify({ nodes: [] }),
    },
    delete: [],
  });
  const { page, shell } = await openApp({ cloud, user: "alex" });
  await page.goto(shell.pageOrigin + webIdeProjectPath(projectId));
  await page.getByRole("button", { name: "Run", exact: true }).click();
  const panel = page.getByRole("complementary", { name: "Run" });
  const run = panel.getByRole("button", { name: "Run", exact: true });
  await panel.locator("input:focus").waitFor();
  // Both measurements start here and are awaited in the next line.
  const [canvas, aside] = [page.getByRole("application"), panel].map((part) => part.boundingBox());
  expect((await aside)!.x - (await canvas)!.x).toBeGreaterThan(500); // the lists have made room
  const part = (name: string) => panel.getByRole("group", { name, exact: true });
  // The first click sends nothing useful yet: "name" is empty and "times" is 1 where at least 2 is
  // asked. The button then stays disabled until the inputs are valid.
  await run.click();
  await panel.getByText("name is required").waitFor();
  await panel.getByText("data must be >= 2").waitFor();
  expect(await run.isDisabled()).toBe(true);
  await typingField(page).pressSequentially("Ann"); // the first that is missing has the focus
  await page.getByRole("button", { name: "Expand", exact: true }).click();
  // Goes to the other block and back, to show that the panel keeps what was typed for the first
  // one.
  for (const block of ["other", "greet"]) {
    await page.getByRole("region", { name: "Shared Blocks" }).getByText(block).first().click();
  }
  expect(await panel.getByRole("textbox", { name: "Who is greeted" }).inputValue()).toBe("Ann");

  await panel.getByRole("textbox", { name: "times" }).fill("3");
  // The options show labels, but the value at the same position is what counts: "Large" is the
  // second, so the result holds 2.
  await panel.getByRole("combobox", { name: "size" }).click();
  await page.getByRole("option", { name: "Large" }).click();
  const tea = join(temporaryFolder(), "tea.txt");
  writeFileSync(tea, "green");
  await part("picture").locator("input[type=file]").setInputFiles(tea);
  // These files exist only in memory. Three of them must come back as a list of three addresses.
  const notes = ["1", "2", "3"].map((name) => ({ name, mimeType: "text/plain", buffer: Buffer.from(name) }));
  await part("notes").locator("input[type=file]").setInputFiles(notes);
  await part("notes").getByText("3 files uploaded").waitFor();
  await part("photos").getByRole("radio", { name: "Cloud" }).click();
  await part("photos").getByRole("button", { name: "Open" }).click();
  await page.getByRole("dialog").getByTitle("photos", { exact: true }).click();
  await page.getByRole("dialog").getByRole("button", { name: "Select", exact: true }).click();
  const json = panel.getByRole("textbox", { name: "constructor" });
  // Text that is cut off in the middle must be reported, and the message must not keep the field
  // from taking the corrected text.
  await json.fill('{"a": ');
  await panel.getByText("Invalid JSON").waitFor();
  await json.fill('{"a": [1]}');
  await panel.getByText("More Settings").click();
  await panel.getByRole("button", { name: "New", exact: true }).click();
  const secret = page.getByRole("dialog");
  // The result refers to the secret by its name and key, "Weather" and "TOKEN"; the value "x" must
  // not show up in it.
  for (const [name, text] of Object.entries({ "Secret Name": "Weather", Key: "TOKEN", Value: "x" })) {
    await secret.getByRole("textbox", { name, exact: true }).fill(text);
  }
  await secret.getByRole("button", { name: "Create" }).click();
  await panel.getByRole("combobox", { name: "key" }).filter({ hasText: "TOKEN" }).waitFor();
  const savePath = panel.getByRole("textbox", { name: "Save path" });
  // Emptied first, as pressSequentially adds to the text that is there. The folder has a dot in
  // its name, yet the path must still get ".pdf", the first extension of the filter.
  await savePath.fill("");
  await savePath.pressSequentially("cards.v1/ann");

  // Makes the task fail with a message that the panel has to show. The fault is then set again
  // without a failure, and the second run relies on the inputs that the panel has kept.
  await cloud.fault("cloud-tasks", { seconds: 0, failure: "The kettle is empty" });
  await run.click();
  await panel.getByText("Failed The kettle is empty").waitFor();
  await cloud.fault("cloud-tasks", { seconds: 0 });
  await run.click();
  await panel.getByRole("tab", { name: "Outputs", selected: true }).waitFor();
  await panel.getByRole("button", { name: "Copy" }).last().click();
  await page.getByText("Copied").waitFor();
  // Read only after "Copied" has appeared, or the clipboard could still hold something older.
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  const result = JSON.parse(copied) as Record<string, unknown>;
  // "loud" was never touched and still arrives as false. Addresses of uploads differ from run to
  // run, so only their type and number are compared here.
  expect(result).toEqual({
    name: "Ann",
    times: 3,
    loud: false,
    size: 2,
    picture: expect.any(String),
    photos: [expect.any(String), expect.any(String)],
    notes: notes.map(() => expect.any(String)),
    constructor: { a: [1] },
    key: "${{ZV_SECRET:Custom,Weather,TOKEN}}",
    card: "/zavik-driver/cloud-storage/cards.v1/ann.pdf",
  });
  // Fetches inside the page, so the addresses have to work under the browser's rules for other
  // origins.
  const read = (address: string) => page.evaluate(async (url) => (await fetch(url)).text(), address);
  expect(await read(result["picture"] as string)).toBe("green");
  // The storage reports a wrong address as XML with an Error element, which fetch doesn't treat as
  // a failure; so the text is searched for it.
  for (const address of result["photos"] as string[]) expect(await read(address)).not.toContain("<Error>");
});
