/** The window would stand still while such a file is read. */
export class TooLongError extends Error {
  constructor() {
    super("This file says more than can be read here");
  }
}
