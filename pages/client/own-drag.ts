import { persistedCell } from "#/base/persisted-cell";
import { generateUuid } from "#/base/uuid";

const type = "application/x-zavik-drag";

/** By this is known again what was dragged last in any window of ours. */
const lastDrag$ = persistedCell<string>({
  key: "zavik-last-drag",
  read: (text) => text ?? "",
  write: (id) => id,
});

/** Any page can name what is dragged as we do, and have pictures load or packages come where it is dropped. */
export function signDrag(transfer: DataTransfer): void {
  const id = generateUuid();
  lastDrag$.set(id);
  transfer.setData(type, id);
}

/** Only a drop can be asked: until then nobody may read what is dragged. */
export function isOwnDrag(transfer: DataTransfer): boolean {
  const id = transfer.getData(type);
  return id !== "" && id === lastDrag$.readStored();
}
