import { hostServices } from "../host-services";
import { BrowserSaveToService } from "./browser-save-to-service";
import type { SaveToService } from "./save-to-service";

/** Saves and copies what this page shows. */
export const saveToService: SaveToService = hostServices?.saveTo ?? new BrowserSaveToService();
