/*
 * Plays uploads through a real `UploadQueue` whose upload function only pretends to send. Files
 * enter by a drop or by the button of the empty state, and the queue reports their progress
 * through its `uploads` cell, which redraws the list. Retry and cancel go back to the queue by the
 * id of the upload.
 */
import clsx from "clsx";
import { useEffect, useRef, useState } from "react";
import { sleep } from "#/base/sleep";
import { connectionReturns } from "#/pages/client/connection-returns";
import { UploadQueue } from "#/pages/client/uploads/upload-queue";
import { Button } from "../button";
import { EmptyState } from "../empty-state";
import { UploadRow } from "../upload-row";
import { useFileDrop } from "../use-file-drop";
import { useValue } from "../use-value";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/** Every third file fails. */
function createQueue() {
  // Belongs to one queue and counts calls of the upload function, not distinct files.
  let count = 0;
  return new UploadQueue(
    async (_, report, signal) => {
      // Taken before the first await, so uploads that run side by side still get different
      // numbers.
      const place = ++count;
      // Twenty steps, from 0 to 95 percent. Each waits longer the later the upload came: 100 for
      // the first, 300 for the third.
      for (let percent = 0; percent < 100; percent += 5) {
        report({ kind: "uploading", percent });
        await sleep(place * 100, signal);
      }
      // Numbers 3, 6, 9 and so on fail, and only after 95 percent was reported.
      if (place % 3 === 0) throw new Error("Refused");
      return "";
    },
    { reconnect: connectionReturns },
  );
}

export function Uploads() {
  // The function itself is passed, not its result, so React calls it for the initial state and
  // later renders keep that queue.
  const [queue] = useState(createQueue);
  useEffect(() => () => queue.dispose(), [queue]);
  const uploads = useValue(queue.uploads.$);
  const area = useRef<HTMLDivElement>(null);
  const isFileOver = useFileDrop(area, ({ files }) => queue.add([...files]));
  const addSome = () =>
    queue.add(
      ["map.pdf", "lake.png", "Notes about a journey that took all summer.txt"].map(
        (name) => new File([], name),
      ),
    );
  // The element with the ref is there with and without uploads, so it takes drops in both cases.
  return (
    <Specimen title="Uploads and dropped files">
      <div ref={area} className={clsx(styles.list, styles.dropArea)} data-over={isFileOver || undefined}>
        {uploads.size === 0 ? (
          <EmptyState
            icon="i-hugeicons:upload-01"
            title="Drop files here"
            action={<Button onClick={addSome}>Upload some</Button>}
          />
        ) : (
          <ul className={styles.uploads}>
            {[...uploads.values()].map((upload) => (
              <UploadRow
                key={upload.id}
                upload={upload}
                onRetry={(id) => queue.retryFailed([id])}
                onCancel={(id) => queue.remove([id])}
              />
            ))}
          </ul>
        )}
      </div>
    </Specimen>
  );
}
