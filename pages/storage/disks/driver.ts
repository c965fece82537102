/** A folder of the user's machine, and its name inside the container in which the chat's tools run. */
export interface Driver {
  readonly hostPath: string;
  readonly containerDirName: string;
  /** It is always there. */
  readonly undeletable?: boolean;
  /** It can be brought to another place of the machine. */
  readonly canMigrate?: boolean;
}

export const diskIconOf = ({ undeletable }: Driver): string =>
  undeletable ? "i-hugeicons:folder-pin" : "i-hugeicons:hard-drive";
