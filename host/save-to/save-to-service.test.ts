/*
 * Runs the save service behind an in-page connection, with a fake shell and a real HTTP server on
 * a free local port. A test calls the service as a page would, and then looks at the folder, the
 * progress events, the calls of the fake desktop and the requests that broke off. Answers for the
 * dialogs are queued in advance; where none is queued, the fake takes the offered name in its
 * dialog folder. Each test gets its own folder, shell, connection and server, so nothing carries
 * over.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from "node:fs";
import http from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import path from "node:path";
import { pipeline, Readable } from "node:stream";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { ConnectionClient } from "#/channel/connection-client";
import type { ConnectionServer } from "#/channel/connection-server";
import { createInPageConnection } from "#/channel/memory-transport";
import { type SaveProgress, saveToServiceId } from "#/contracts/host/save-to";
import { FakeShell } from "../shell/fake";
import { SaveToService } from "./save-to-service";

const megabyte = Buffer.alloc(1 << 20, "z");
/**
 * The first eight bytes are the signature of a PNG. In latin1 \x89 stays one byte, where UTF-8
 * would make two of it.
 */
const png = Buffer.from("\x89PNG\r\n\x1a\n and more", "latin1");

let folder: string;
let shell: FakeShell;
let savedPaths: Set<string>;
let connection: { server: ConnectionServer; client: ConnectionClient };
let server: http.Server;
let origin: string;
/** Requests that ended before their answer did. */
let abandoned: string[];

beforeEach(async () => {
  folder = mkdtempSync(path.join(tmpdir(), "save-to-"));
  // On Linux no mark is written beside or onto a file, so the listings below hold nothing but what
  // was saved.
  shell = new FakeShell({ platform: "linux" });
  shell.desktop.dialogFolder = folder;
  savedPaths = new Set();
  connection = createInPageConnection();
  connection.server.registerService(new SaveToService(shell, savedPaths));
  connection.server.start();
  connection.client.start();

  abandoned = [];
  server = http.createServer(answer);
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterEach(() => {
  shell.dispose();
  connection.client.dispose();
  connection.server.dispose();
  // Transfers that still run would keep the server from closing.
  server.closeAllConnections();
  server.close();
  rmSync(folder, { recursive: true });
});

/** "/100" answers so many megabytes, "/100-2" breaks off after two, and "?chunked" tells no length. */
function answer({ url = "" }: http.IncomingMessage, response: http.ServerResponse): void {
  // "/100-2" gives size 100 and sent 2, "/100" only the size, and "/cat.jpg" neither, which leads
  // to the picture below.
  const [, size, sent] = /^\/(\d+)(?:-(\d+))?/.exec(url) ?? [];
  if (!size) {
    // The type claims JPEG while the bytes are PNG, so a name that ends in .png shows that the
    // content has decided.
    response.writeHead(url === "/missing" ? 404 : 200, { "content-type": "image/jpeg" });
    response.end(url === "/missing" ? "There is no such picture" : png);
    return;
  }
  if (!url.endsWith("?chunked")) response.setHeader("content-length", Number(size) * megabyte.length);
  // It yields the same buffer again and again, so a hundred megabytes cost the server no hundred
  // megabytes of its own.
  const content = function* () {
    for (let count = 0; count < Number(sent ?? size); count++) yield megabyte;
    if (sent) throw new Error("The connection breaks");
  };
  // The error is set when the client hangs up early, and also when the generator above throws.
  pipeline(Readable.from(content()), response, (error) => {
    if (error) abandoned.push(url);
  });
}

const saveTo = () => connection.client.use(saveToServiceId);

function stepsOf(service: ReturnType<typeof saveTo>): SaveProgress[] {
  const steps: SaveProgress[] = [];
  service.serverEvents.on("saveProgress", (step) => steps.push(step));
  return steps;
}

test("a large file goes to the disk as it comes, and tells how far it is", async () => {
  const service = saveTo();
  const steps = stepsOf(service);
  // Page, service and server share this process, so its count of buffer memory covers them all.
  const before = process.memoryUsage().arrayBuffers;
  let most = 0;
  service.serverEvents.on("saveProgress", () => {
    most = Math.max(most, process.memoryUsage().arrayBuffers - before);
  });
  const total = 100 * megabyte.length;
  const options = { suggestedName: "film.mp4", operationId: "film" };
  const result = await service.save("media", `${origin}/100`, options);
  const filePath = path.join(folder, "film.mp4");
  expect(result).toEqual({ status: "saved", filePath });
  expect(savedPaths).toEqual(new Set([filePath]));
  expect(statSync(filePath).size).toBe(total);
  // Whoever collected the film before writing it would hold all 100 megabytes; the limit is 70.
  expect(most).toBeLessThan(0.7 * total);
  expect(steps[0]).toEqual({ operationId: "film", loaded: 0, total, percent: 0 });
  expect(steps.at(-1)).toEqual({ operationId: "film", loaded: total, total, percent: 100 });
  // From 0 to 100 there are 101 whole percentages, and none may be skipped.
  expect(new Set(steps.map(({ percent }) => percent)).size).toBe(101);
});

test("a length that nobody tells is known at the end", async () => {
  const service = saveTo();
  const steps = stepsOf(service);
  await service.save("media", `${origin}/1?chunked`, { operationId: "" });
  const total = megabyte.length;
  // Without a content-length, neither total nor percent can be told on the way. Only the last step
  // has them, taken from what has arrived.
  expect(steps.slice(0, -1).every((step) => step.total === undefined && step.percent === undefined)).toBe(
    true,
  );
  expect(steps.at(-1)).toEqual({ operationId: "", loaded: total, total, percent: 100 });
});

test("when the connection breaks, the file that was there is still whole and nothing else is left", async () => {
  const film = path.join(folder, "film.mp4");
  writeFileSync(film, "old");
  // The dialog picks a file that exists, so the broken transfer has something to spoil.
  shell.desktop.dialogAnswers.push(film);
  await expect(saveTo().save("media", `${origin}/100-2`, "film.mp4")).rejects.toThrow("terminated");
  // This one fails before a dialog opens, and the error carries the text of the answer.
  await expect(saveTo().save("media", `${origin}/missing`)).rejects.toThrow("There is no such picture");
  expect(readdirSync(folder).toSorted()).toEqual(["film.mp4"]);
  expect(readFileSync(film, "utf8")).toBe("old");
});

test("closing the dialog ends the transfer", async () => {
  // One answer for each of the three dialogs below; the last is for the choice of a folder.
  shell.desktop.dialogAnswers.push(undefined, undefined, undefined);
  expect(await saveTo().save("media", `${origin}/100`)).toEqual({ status: "canceled" });
  // The server hears of the hang-up a little later than the page gets its result, hence the
  // polling.
  await expect.poll(() => abandoned, { timeout: 5000 }).toEqual(["/100"]);
  expect(await saveTo().save("raw", "text")).toEqual({ status: "canceled" });
  expect(await saveTo().save("multimedia", [`${origin}/a.jpg`])).toEqual({ status: "canceled" });
  expect(readdirSync(folder).toSorted()).toEqual([]);
});

test("what is saved gets a sound name", async () => {
  // Only the first dialog has an answer, and it lacks an extension: "mine" becomes "mine.png".
  shell.desktop.dialogAnswers.push(path.join(folder, "mine"));
  await saveTo().save("media", `${origin}/cat.jpg`, "cat.jpg");
  await saveTo().save("media", `${origin}/cat.jpg`);
  await saveTo().save("raw", "a,b", "csv");
  // The slashes become underscores, so an extension can't lead out of the folder.
  await saveTo().save("raw", "text", "/../../x");
  await saveTo().save("raw", "text");
  expect(readdirSync(folder).toSorted()).toEqual([
    "mine.png",
    "preview._.._.._x",
    "preview.csv",
    "preview.png",
    "preview.txt",
  ]);
  expect(shell.desktop.calls[0]).toEqual([
    "saveDialog",
    { defaultPath: "cat.png", filters: [{ name: "PNG file", extensions: ["png"] }] },
  ]);
  // The typed client would not accept "video", so the call goes through the untyped invoke.
  const unknown = connection.client.invoke(saveToServiceId, "save", "video", "");
  await expect(unknown).rejects.toThrow("Unknown save type: video");
});

test("a batch overwrites nothing, however often it is saved", async () => {
  // It differs from "plot_preview.png" only in case, yet counts as taken, so the numbers start at
  // 2. The second batch goes on with 4 and 5.
  writeFileSync(path.join(folder, "Plot_Preview.PNG"), "old");
  const urls = [`${origin}/a.jpg`, `${origin}/b.jpg`];
  const names = ["plot_preview-2.png", "plot_preview-3.png", "plot_preview-4.png", "plot_preview-5.png"];
  const paths = names.map((name) => path.join(folder, name));
  const [first, second, third, fourth] = paths;
  expect(await saveTo().save("multimedia", urls, "+plot")).toEqual({
    status: "saved",
    filePath: first,
    filePaths: [first, second],
  });
  expect(await saveTo().save("multimedia", urls, "plot")).toMatchObject({ filePaths: [third, fourth] });
  // One of the two can be had, but nothing is written unless all have arrived.
  await expect(saveTo().save("multimedia", [urls[0]!, `${origin}/missing`])).rejects.toThrow(
    "no such picture",
  );
  expect(readdirSync(folder).toSorted()).toEqual(["Plot_Preview.PNG", ...names]);
});

test("a file of this machine is saved elsewhere, and none of another", async () => {
  const original = path.join(folder, "report.pdf");
  writeFileSync(original, "pages");
  const copy = path.join(folder, "copy.pdf");
  shell.desktop.dialogAnswers.push(copy);
  expect(await saveTo().save("media", original)).toEqual({ status: "saved", filePath: copy });
  expect(readFileSync(copy, "utf8")).toBe("pages");
  // A folder, a missing file and a path on another machine all fail before the dialog, so the one
  // call counted below is that of the copy.
  for (const wrong of [folder, path.join(folder, "missing"), `//server${original}`]) {
    await expect(saveTo().save("media", wrong)).rejects.toThrow();
  }
  expect(shell.desktop.calls).toHaveLength(1);
});

test("where no dialog asks, a file gets a free name, and the folder is made", async () => {
  // This folder doesn't exist yet; the first save has to make it.
  shell.desktop.dialogFolder = path.join(folder, "Downloads");
  for (const text of ["one", "two"]) await saveTo().save("raw", text);
  const textOf = (name: string) => readFileSync(path.join(folder, "Downloads", name), "utf8");
  expect([textOf("preview.txt"), textOf("preview-2.txt")]).toEqual(["one", "two"]);
});

test("Windows learns that a file came from the internet", async () => {
  shell.app.platform = "win32";
  await saveTo().save("raw", "del *", "bat");
  // On NTFS this name is a stream of the file; elsewhere it is an ordinary file with a colon in
  // its name. Both can be read like this.
  expect(readFileSync(path.join(folder, "preview.bat:Zone.Identifier"), "utf8")).toMatch(/^ZoneId=3\r$/m);
});

test("an image goes to the clipboard, anything else is refused", async () => {
  await saveTo().copyMedia(`${origin}/cat.jpg`);
  expect(shell.desktop.clipboard).toEqual(new Uint8Array(png));
  // A megabyte of the letter z arrives whole, but is no image.
  await expect(saveTo().copyMedia(`${origin}/1`)).rejects.toThrow("Failed to decode image");
});

test("a picture without end is given up before it fills the memory", async () => {
  // No length warns beforehand, so the limit can only be noticed while the pieces arrive. The
  // entry in the list shows that the rest was not fetched.
  await expect(saveTo().copyMedia(`${origin}/1000?chunked`)).rejects.toThrow("More than");
  await expect.poll(() => abandoned).toEqual(["/1000?chunked"]);
});
