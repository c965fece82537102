import type { Vaultlet } from "#/pages/client/records/vault";
import { ModifyCredentialModal } from "./credentials/credential-dialog";
import { ModifySecretModal } from "./secrets/secret-dialogs";

interface ItemEditProps {
  readonly item: Vaultlet;
  readonly onClose: () => void;
}

/** The dialog in which an item is changed. It stays when the item is deleted elsewhere meanwhile. */
export function ItemEdit({ item, onClose }: ItemEditProps) {
  return item.kind === "credential" ? (
    <ModifyCredentialModal credential={item} onClose={onClose} />
  ) : (
    <ModifySecretModal secret={item} onClose={onClose} />
  );
}
