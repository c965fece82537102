import { contextBridge, ipcRenderer, webUtils } from "electron";
import { bridgeGlobals } from "./bridge-globals";
import { isEditable } from "./is-editable";

const globals = bridgeGlobals({
  invoke: (name, value) => ipcRenderer.invoke(name, value),
  send: (name, ...values) => ipcRenderer.send(name, ...values),
  // The shell's event can't cross into the page.
  on: (name, listener) => void ipcRenderer.on(name, (_event, ...values) => listener({}, ...values)),
  // A function of the page arrives as a new proxy each time, so it can't be found again. A page has one listener a name.
  off: (name) => void ipcRenderer.removeAllListeners(name),
  pathForFile: (file) => webUtils.getPathForFile(file),
});

// It runs in every frame.
for (const [name, value] of window === top ? Object.entries(globals) : []) {
  try {
    contextBridge.exposeInMainWorld(name, value);
  } catch (error) {
    console.error(`[bridge] ${name} could not be published`, error);
  }
}

// There is a menu for fields alone. Before it asks for any other, the browser looks where else the selected words stand, and
// lays out all of a long text for it.
addEventListener("contextmenu", (event) => {
  if (!isEditable(event.target)) event.preventDefault();
});
