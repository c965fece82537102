// Gives content from outside what browsers keep from documents without an origin: most pages that agents make use some
// of it.
export {};

const storage: Storage = {
  getItem(name) {
    return Object.hasOwn(this, name) ? (this[name] as string) : null;
  },
  setItem(name, value) {
    Reflect.set(this, name, String(value)); // no error where a page says "length"
  },
  removeItem(name) {
    delete this[name];
  },
  clear() {
    for (const name of Object.keys(this)) delete this[name];
  },
  key(index) {
    return Object.keys(this)[index] ?? null;
  },
  get length() {
    return Object.keys(this).length;
  },
};

// What pages keep here goes with them.
for (const name of ["localStorage", "sessionStorage"]) {
  Object.defineProperty(window, name, { value: Object.create(storage) });
}

const cookies = new Map<string, string>();
Object.defineProperty(document, "cookie", {
  get: () => [...cookies.values()].join("; "),
  set(text) {
    const [cookie = ""] = String(text).split(";");
    cookies.set(cookie.split("=")[0]!.trim(), cookie);
  },
});

// The address of a document without one can't change, but what it notes there is kept.
for (const name of ["pushState", "replaceState"] as const) {
  const note = history[name];
  history[name] = (state) => note.call(history, state, "");
}

// The browser's own dialogs hold up all that is open. Whoever has clicked means it.
window.confirm = () => true;
window.alert = (text = "") => void showDialog(text);

function showDialog(text: string, ...fields: (HTMLElement | string)[]): Promise<boolean> {
  const dialog = document.createElement("dialog");
  const form = Object.assign(document.createElement("form"), { method: "dialog" });
  form.style.whiteSpace = "pre-wrap";
  form.append(
    `${text}\n\n`,
    ...fields,
    Object.assign(document.createElement("button"), { textContent: "OK", value: "ok" }),
  );
  dialog.append(form);
  document.documentElement.append(dialog);
  dialog.showModal();
  return new Promise((resolve) => {
    dialog.onclose = () => {
      dialog.remove();
      resolve(dialog.returnValue === "ok");
    };
  });
}

// Nobody can wait here for what the user writes. So what asks for it ends, and happens once more with the answer.
let answers: (string | null)[] = [];
let next = 0;
window.prompt = (text = "", proposal = "") => {
  if (next < answers.length) return answers[next++]!;
  const { event } = window;
  if (!event) return proposal;
  const earlier = answers;
  const field = Object.assign(document.createElement("input"), { value: proposal });
  void showDialog(text, field, " ").then((isGiven) => {
    answers = [...earlier, isGiven ? field.value : null];
    next = 0;
    const EventOfKind = event.constructor as typeof Event;
    event.target!.dispatchEvent(new EventOfKind(event.type, event));
    answers = [];
  });
  field.select(); // so that what one writes takes the place of the proposal
  throw new DOMException("Waits for the answer", "AbortError");
};

// Only the older way to copy is left to frames. It takes a click, too.
async function writeText(text: string): Promise<void> {
  const fill = (event: ClipboardEvent) => {
    event.preventDefault();
    event.clipboardData!.setData("text/plain", text);
  };
  addEventListener("copy", fill, true);
  const isCopied = document.execCommand("copy");
  removeEventListener("copy", fill, true);
  if (!isCopied) throw new DOMException("Nobody has clicked", "NotAllowedError");
}
Object.defineProperty(navigator, "clipboard", { value: { writeText } });
