/** With what was to be added, a workflow couldn't be opened again. */
export class NoRoomError extends Error {
  constructor() {
    super("The file has no room for this");
  }
}
