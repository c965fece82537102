import path from "node:path";
import {
  BrowserWindow,
  clipboard,
  ClipboardItem,
  dialog,
  type MessageBoxSyncOptions,
  nativeImage,
  nativeTheme,
  safeStorage,
  shell,
  Tray,
} from "electron";
import { isTurnedPhoto } from "#/base/saved-media/image-signature";
import { openWithBrowser } from "./electron-browser";
import { menuOf } from "./electron-window";
import type { Desktop, Question } from "./shell";

/** What Electron gives us of the system around the windows. */
export const electronDesktop: Desktop = {
  get prefersDark() {
    return nativeTheme.shouldUseDarkColors;
  },
  openExternal: openWithBrowser,
  async openPath(file) {
    const failure = await shell.openPath(path.normalize(file));
    if (failure) throw new Error(failure);
  },
  // Windows finds no file behind a "/", as the tools in the cloud write it.
  showItemInFolder: (file) => shell.showItemInFolder(path.normalize(file)),
  async saveDialog({ defaultPath, filters = [] }) {
    const options = {
      ...(defaultPath && { defaultPath }),
      filters: filters.map(({ name, extensions }) => ({ name, extensions: [...extensions] })),
      properties: ["createDirectory" as const],
    };
    const window = BrowserWindow.getFocusedWindow();
    const { canceled, filePath } = await (window
      ? dialog.showSaveDialog(window, options)
      : dialog.showSaveDialog(options));
    return canceled ? undefined : filePath;
  },
  async folderDialog(title) {
    const options = {
      // On macOS such a dialog has no title, but a message.
      ...(title && { title, message: title }),
      properties: ["openDirectory" as const, "createDirectory" as const],
    };
    const window = BrowserWindow.getFocusedWindow();
    const { filePaths } = await (window
      ? dialog.showOpenDialog(window, options)
      : dialog.showOpenDialog(options));
    return filePaths[0];
  },
  async confirm({ signal, ...question }) {
    const options = { ...questionOptions(question), signal };
    // Without a window macOS holds the whole program until the answer, and takes no question back.
    const anyWindow = process.platform === "darwin" ? BrowserWindow.getAllWindows()[0] : undefined;
    const window = BrowserWindow.getFocusedWindow() ?? anyWindow;
    const { response } = await (window
      ? dialog.showMessageBox(window, options)
      : dialog.showMessageBox(options));
    return response === 0 && !signal.aborted;
  },
  confirmAtOnce(question) {
    const window = BrowserWindow.getFocusedWindow() ?? BrowserWindow.getAllWindows()[0];
    const options = questionOptions(question);
    return (window ? dialog.showMessageBoxSync(window, options) : dialog.showMessageBoxSync(options)) === 0;
  },
  showFailure: (title, text) => dialog.showErrorBox(title, text),
  writeText: (text) => clipboard.writeText(text),
  async writeImage(bytes) {
    const image = nativeImage.createFromBuffer(Buffer.from(bytes));
    // It turns no photograph upright.
    if (image.isEmpty() || isTurnedPhoto(bytes)) return false;
    const png = new Blob([new Uint8Array(image.toPNG())], { type: "image/png" });
    await clipboard.write([new ClipboardItem({ "image/png": png })]);
    return true;
  },
  createTray(icon) {
    const tray = new Tray(icon);
    return {
      setMenu: (items) => tray.setContextMenu(menuOf(items)),
      setToolTip: (text) => tray.setToolTip(text),
      onClick(listener) {
        tray.on("click", listener);
        return () => void tray.off("click", listener);
      },
      dispose: () => tray.destroy(),
    };
  },
  async protect(text) {
    return (await hasKeyStore()) ? safeStorage.encryptStringAsync(text) : undefined;
  },
  async reveal(bytes) {
    try {
      if (!(await hasKeyStore())) return undefined;
      return (await safeStorage.decryptStringAsync(Buffer.from(bytes))).result;
    } catch {
      return undefined; // written by another user, or with a key that has gone
    }
  },
};

function questionOptions({ message, yes, no }: Question): MessageBoxSyncOptions {
  return { type: "warning", message, buttons: [yes, no], defaultId: 1, cancelId: 1, noLink: true };
}

/** Linux without a key store "encrypts" with a password that everybody knows. */
const hasKeyStore = async () =>
  (await safeStorage.isAsyncEncryptionAvailable()) &&
  (process.platform !== "linux" || safeStorage.getSelectedStorageBackend() !== "basic_text");
