/*
 * Takes files in numbered parts, joins them and serves the result. It consists of two services
 * that share the `files` collection and one folder, with the upload's id linking record, parts and
 * finished file. An upload is begun through either of two routes, its parts are PUT to the store,
 * and `finish` joins them, marks the record complete and gives the download address. One family of
 * routes completes on an explicit call, the other when the address is asked for.
 */
import { createHash, randomUUID } from "node:crypto";
import { mkdirSync } from "node:fs";
import { appendFile, readFile, rename, rm, stat, writeFile } from "node:fs/promises";
import { join } from "node:path";
import {
  type BegunUpload,
  BeginUploadInput,
  type CompletedUpload,
  CompleteUploadInput,
  type CreatedUpload,
  CreateUploadInput,
  type FileAddress,
  type PartAddress,
  PartAddressesInput,
} from "#/contracts/uploads";
import { paintPicture } from "../chat/pictures";
import { answerFile, contentTypeOf, pathWithin } from "../http/files";
import { HttpError } from "../http/http-error";
import { createRoutes, signedInUser } from "../http/routes";
import type { CloudContext, CloudService } from "../service";
import { sourceFolder } from "../source-folder";

/** Small, so that small files show how an upload in several parts goes. */
const partSize = 1024 * 1024;

/** A file that is on its way, or there. Its name is the last part of its address. */
interface StoredFile {
  readonly name: string;
  /**
   * As announced at the beginning; the joined parts must come to exactly this many bytes.
   */
  readonly size: number;
  readonly complete: boolean;
}

/** The service that takes files in parts, and the store that keeps and serves them. */
export function createUploadServices({ state, settings }: CloudContext, folder: string) {
  const files = state.collection<StoredFile>("files");
  const storeURL = settings.endpoints.PROD.cloudStoragePublicDomain;
  mkdirSync(folder, { recursive: true });

  // Part 3 lies at "<id>.3", the finished file at the bare id. Client file names never enter these
  // paths.
  const pathOf = (uploadID: string, partNumber?: number) =>
    join(folder, partNumber === undefined ? uploadID : `${uploadID}.${partNumber}`);
  // Some routes call this only for its 404, before they answer or write anything.
  const find = (uploadID: string): StoredFile => {
    const file = files.get(uploadID);
    if (!file) throw new HttpError(404, "There is no such upload", "NOT_FOUND");
    return file;
  };

  const begin = (name: string, size: number) => {
    const uploadID = randomUUID();
    files.set(uploadID, { name, size, complete: false });
    // 2.5 MiB makes three parts. An empty file still has one, so that there is something to send.
    return { uploadID, totalParts: Math.max(1, Math.ceil(size / partSize)) };
  };
  const partURL = (uploadID: string, partNumber: number) => `${storeURL}/parts/${uploadID}/${partNumber}`;

  /** A client whose answer was lost asks again. Parts without a tag are taken as they are. */
  const finish = async (
    uploadID: string,
    parts: readonly { readonly partNumber: number; readonly etag?: string }[],
  ) => {
    const file = find(uploadID);
    // The parts are gone once an upload is complete, so joining them a second time would fail. A
    // repeated call goes straight to the address.
    if (!file.complete) await putTogether(uploadID, parts);
    // Reached only if joining succeeded; after a failure the upload stays open and can be finished
    // later.
    files.set(uploadID, { ...file, complete: true });
    return `${storeURL}/files/${uploadID}/${encodeURIComponent(file.name)}`;
  };

  const putTogether = async (uploadID: string, parts: Parameters<typeof finish>[1]) => {
    // Built under another name and renamed at the end, so that the final path never holds half a
    // file.
    const whole = `${pathOf(uploadID)}.new`;
    // Empties what a failed attempt may have left, since the loop only appends.
    await writeFile(whole, "");
    // Joined in the order of the list, which isn't sorted here: the caller's order decides the
    // content.
    for (const { partNumber, etag } of parts) {
      const bytes = await readFile(pathOf(uploadID, partNumber)).catch(() => undefined);
      // An unreadable part counts as missing. The tag is compared only when the caller sent one.
      if (!bytes || (etag && etagOf(bytes) !== etag)) {
        throw new HttpError(400, `Part ${partNumber} is missing or has another tag`, "INVALID_PART");
      }
      await appendFile(whole, bytes);
    }
    const { size } = await stat(whole);
    if (size !== find(uploadID).size) throw new HttpError(400, `${size} bytes came`, "INVALID_SIZE");
    await rename(whole, pathOf(uploadID));
    // Parts are deleted only after the rename, so a refused attempt keeps them for the next.
    // `force` lets a part that is already gone pass.
    for (const { partNumber } of parts) await rm(pathOf(uploadID, partNumber), { force: true });
  };

  const uploads = createRoutes("tools", {
    "POST /v1/file-upload/action/create-multipart-upload": async (request) => {
      signedInUser(request);
      const input = CreateUploadInput.parse(await request.json());
      // Without a file name, the suffix "png" gives "file.png", and no suffix gives just "file".
      const name = input.filename ?? ["file", input.fileSuffix].filter(Boolean).join(".");
      const { uploadID, totalParts } = begin(name, input.fileSize);
      return { json: { data: { uploadID, key: uploadID, partSize, totalParts } satisfies CreatedUpload } };
    },

    "POST /v1/file-upload/action/generate-presigned-urls": async (request) => {
      signedInUser(request);
      const { uploadID, partNumbers } = PartAddressesInput.parse(await request.json());
      find(uploadID);
      const data = partNumbers.map((partNumber): PartAddress => {
        return { partNumber, uploadURL: partURL(uploadID, partNumber) };
      });
      return { json: { data } };
    },

    "POST /v1/file-upload/action/complete-multipart-upload": async (request) => {
      signedInUser(request);
      const { uploadID, parts } = CompleteUploadInput.parse(await request.json());
      const downloadURL = await finish(uploadID, parts);
      return { json: { data: { downloadURL } satisfies CompletedUpload } };
    },

    "POST /v1/file-upload/init": async (request) => {
      signedInUser(request);
      const { file_name, file_extension, size } = BeginUploadInput.parse(await request.json());
      // Empty pieces are dropped before joining, so a name without an extension gets no trailing
      // dot.
      const { uploadID, totalParts } = begin([file_name, file_extension].filter(Boolean).join("."), size);
      const data: BegunUpload = {
        upload_id: uploadID,
        part_size: partSize,
        total_parts: totalParts,
        presigned_urls: Object.fromEntries(
          numbersTo(totalParts).map((number) => [number, partURL(uploadID, number)]),
        ),
      };
      return { json: { data } };
    },

    "GET /v1/file-upload/:upload/url": async (request, uploadID = "") => {
      signedInUser(request);
      // The record keeps no number of parts, so this repeats the calculation in `begin`; the two
      // must stay alike.
      const count = Math.max(1, Math.ceil(find(uploadID).size / partSize));
      // This route gets no tags from the client, so only the presence of the parts and the total
      // size are checked.
      const url = await finish(
        uploadID,
        numbersTo(count).map((partNumber) => ({ partNumber })),
      );
      return { json: { data: { url } satisfies FileAddress } };
    },
  });

  const store = createRoutes("object-store", {
    "PUT /parts/:upload/:number": async (request, uploadID, number) => {
      // Must come before the write, so that an unknown upload leaves no file behind.
      find(uploadID);
      const bytes = await request.bytes();
      // Sending a part again replaces the former bytes, which lets a client retry.
      await writeFile(pathOf(uploadID, Number(number)), bytes);
      return { headers: { etag: `"${etagOf(bytes)}"` } };
    },

    "GET /files/:upload/:name": (request, uploadID) =>
      answerFile(pathOf(uploadID), request, contentTypeOf(find(uploadID).name)),

    "GET /samples/:name": (request, name = "") =>
      answerFile(pathWithin(sourceFolder("files/samples"), name), request),

    // What a reply shows lies with the files of all others.
    "GET /pictures/:file": async (_, file = "") => ({
      headers: { "content-type": "image/png" },
      body: await paintPicture(file),
    }),
  });

  return { uploads, store } satisfies Record<string, CloudService>;
}

/**
 * Parts count from 1: `numbersTo(3)` gives 1, 2, 3.
 */
const numbersTo = (count: number): number[] => Array.from({ length: count }, (_, index) => index + 1);

/**
 * Bare hex digits; the quotes that the ETag header needs are added where it is sent.
 */
function etagOf(bytes: Buffer): string {
  return createHash("md5").update(bytes).digest("hex");
}
