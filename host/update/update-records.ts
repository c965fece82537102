/*
 * Keeps two small JSON files: the download that waits to be installed, and the mark of an
 * installation that was begun. Reading, writing and removing go through tryTo(), which turns a
 * failure into a warning, so callers meet a missing record instead of an error. The pending record
 * is also held in memory, so one object reads its file at most once; the mark is read from the
 * disk at each call. Fields are checked by type before they are used.
 */
import { randomUUID } from "node:crypto";
import fs from "node:fs/promises";
import { isRecord } from "#/base/is-record";
import { WholeFile } from "#/base/whole-file";

/** An update that is downloaded but not installed. */
export interface PendingUpdate {
  readonly attemptId: string;
  readonly fromVersion: string;
  readonly targetVersion: string;
  /** In milliseconds since the epoch; 0 when unknown. */
  readonly downloadedAt: number;
  /**
   * In milliseconds since the epoch. Set when an installation is started, and missing before.
   */
  readonly restartRequestedAt?: number | undefined;
  readonly releaseNotes?: string | undefined;
  readonly releaseDate?: string | undefined;
}

/** What a start needs to know of the installation that came before it. */
export interface ApplyAttempt {
  readonly fromVersion: string;
  readonly targetVersion: string;
  readonly restartRequestedAt: number;
}

/** Remembers a downloaded update over restarts. No failure of its file stops anything. */
export class PendingUpdateFile {
  readonly #file: WholeFile;
  readonly #currentVersion: string;
  /**
   * Undefined only before the first load, save or clear. A promise of undefined means that there
   * is no record.
   */
  #record: Promise<PendingUpdate | undefined> | undefined;

  constructor(folder: string, currentVersion: string) {
    this.#file = new WholeFile(folder, "pending-downloaded-update.json", fs);
    this.#currentVersion = currentVersion;
  }

  load(): Promise<PendingUpdate | undefined> {
    // The promise is kept before the file has been read, so callers at the same time share one
    // read.
    this.#record ??= readJson(this.#file, "pending downloaded update").then((value) =>
      parsePendingUpdate(value, this.#currentVersion),
    );
    return this.#record;
  }

  async save(record: PendingUpdate): Promise<void> {
    const isSaved = await tryTo("save pending downloaded update", () =>
      this.#file.write(`${JSON.stringify(serializePendingUpdate(record))}\n`),
    );
    // After a failed write even a record loaded earlier is dropped from memory, so load() answers
    // undefined.
    this.#record = Promise.resolve(isSaved ? record : undefined);
  }

  async clear(): Promise<void> {
    // Comes before the removal, so that load() finds nothing meanwhile, even if the file can't be
    // removed.
    this.#record = Promise.resolve(undefined);
    await tryTo("clear pending downloaded update", () => this.#file.remove());
  }
}

/** Tells the next start that an installation was begun. */
export class ApplyAttemptFile {
  readonly #file: WholeFile;

  constructor(folder: string) {
    this.#file = new WholeFile(folder, "update-apply-attempt.json", fs);
  }

  async read(): Promise<ApplyAttempt | undefined> {
    const value = await readJson(this.#file, "apply attempt marker");
    if (!isRecord(value)) return undefined;
    const { fromVersion, targetVersion, restartRequestedAt } = value;
    // One wrong type voids the whole mark: with "now" as restartRequestedAt the answer is
    // undefined.
    return typeof fromVersion === "string" &&
      typeof targetVersion === "string" &&
      typeof restartRequestedAt === "number"
      ? { fromVersion, targetVersion, restartRequestedAt }
      : undefined;
  }

  async write({ fromVersion, targetVersion, restartRequestedAt }: ApplyAttempt): Promise<void> {
    // Picks its three fields, because the caller may hand over a whole pending record with more in
    // it.
    const text = JSON.stringify({ fromVersion, targetVersion, restartRequestedAt });
    await tryTo("persist apply attempt marker", () => this.#file.write(text));
  }

  async clear(): Promise<void> {
    await tryTo("clear apply attempt marker", () => this.#file.remove());
  }
}

/**
 * These names have to stay among those that parsePendingUpdate() looks for. JSON leaves out
 * undefined fields, so a record without a date has no releaseDate in the file.
 */
const serializePendingUpdate = (record: PendingUpdate) => ({
  status: "downloaded",
  attempt_id: record.attemptId,
  from_version: record.fromVersion,
  target_version: record.targetVersion,
  downloaded_at: record.downloadedAt,
  restart_requested_at: record.restartRequestedAt,
  releaseNotes: record.releaseNotes,
  releaseDate: record.releaseDate,
});

/** Older versions wrote other names. */
function parsePendingUpdate(value: unknown, currentVersion: string): PendingUpdate | undefined {
  if (!isRecord(value) || value["status"] !== "downloaded") return undefined;
  // The first name that holds a string wins, and a value of another type counts as missing.
  // {"version": "2.0.0"} alone thus yields the target version 2.0.0.
  const text = (...names: string[]) =>
    names.map((name) => value[name]).find((field) => typeof field === "string");
  const number = (...names: string[]) =>
    names.map((name) => value[name]).find((field) => typeof field === "number");
  const targetVersion = text("targetVersion", "target_version", "version");
  // The only field that voids the record when it is missing; the others have a substitute or may
  // be undefined.
  if (targetVersion === undefined) return undefined;
  return {
    attemptId: text("attemptId", "attempt_id") ?? randomUUID(),
    fromVersion: text("fromVersion", "from_version") ?? currentVersion,
    targetVersion,
    downloadedAt: number("downloadedAt", "downloaded_at") ?? 0,
    restartRequestedAt: number("restartRequestedAt", "restart_requested_at"),
    releaseNotes: text("releaseNotes"),
    releaseDate: text("releaseDate"),
  };
}

async function readJson(file: WholeFile, what: string): Promise<unknown> {
  // Stays undefined when there is no text, and also when reading or parsing fails.
  let value: unknown;
  await tryTo(`read ${what}`, async () => {
    const text = await file.read();
    if (text !== undefined) value = JSON.parse(text);
  });
  return value;
}

/**
 * Answers whether the step has worked, and doesn't reject when it hasn't. Only save() uses the
 * answer.
 */
async function tryTo(what: string, step: () => Promise<void>): Promise<boolean> {
  try {
    await step();
    return true;
  } catch (error) {
    console.warn(`[Updater] Failed to ${what}:`, error);
    return false;
  }
}
