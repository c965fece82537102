import { useWebStore } from "#/pages/session/web-store-provider";
import { cloudFilesOf } from "./data/cloud-files-of";
import { UploadPanel } from "./explorer/upload-panel";

/** Tells on every page that files are still on their way into the user's storage. */
export function SideNavUploads() {
  return <UploadPanel isMark manager={cloudFilesOf(useWebStore()).uploadManager} />;
}
