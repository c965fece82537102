import { TaskQueue } from "#/base/task-queue";
import { fileNameAt } from "#/base/url-path";
import { fetchSuccess } from "#/pages/client/request";
import { lazyView } from "#/pages/kit/lazy-module";
import { useIsShown } from "#/pages/kit/use-is-shown";
import { useTranslate } from "#/pages/kit/use-translate";
import { useWebStore } from "#/pages/session/web-store-provider";
import { cloudFileLinks } from "#/pages/storage/cloud-file-links";

interface CloudFilesProps {
  readonly onChoose: (files: readonly File[]) => void;
  readonly onClose: () => void;
}

/** A folder may hold thousands. */
const filesAtOnce = 3;

const CloudFilePicker = lazyView(
  async () => (await import("#/pages/storage/cloud-file-picker")).CloudFilePicker,
);

/**
 * Attaches files that the user keeps in the cloud. They go the way of all attachments, for a link into the storage would soon
 * show nothing any more.
 */
export function CloudFiles({ onChoose, onClose }: CloudFilesProps) {
  const t = useTranslate();
  const webStore = useWebStore();
  const isShown = useIsShown();
  return (
    <CloudFilePicker
      title={t("storage.nav-cloud-title")}
      onChoose={async (paths) => {
        const files = await fetchFiles(await cloudFileLinks(webStore, paths));
        if (isShown()) onChoose(files);
      }}
      onClose={onClose}
    />
  );
}

async function fetchFiles(addresses: readonly string[]): Promise<File[]> {
  const queue = new TaskQueue(filesAtOnce);
  try {
    return await Promise.all(addresses.map((address) => queue.enqueue(() => fetchFile(address))));
  } finally {
    queue.clear(); // after a failure nobody waits for the others
  }
}

async function fetchFile(address: string): Promise<File> {
  const response = await fetchSuccess(address, { send: fetch, credentials: "omit" });
  const content = await response.blob();
  return new File([content], fileNameAt(address)!, { type: content.type });
}
