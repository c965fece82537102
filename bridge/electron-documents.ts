import { contextBridge } from "electron";
import { closeWaysOut } from "./close-ways-out";

// Runs in frames from anybody too, so it publishes nothing.
contextBridge.executeInMainWorld({ func: closeWaysOut });
