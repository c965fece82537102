// Runs in the document from outside, before anything of it, and tells the page what that must know.
import "./few-reports";
import "./share-keyboard";
import "./stand-ins";

const tell = (message: unknown) => parent.postMessage(message, "*");
const root = document.documentElement;
const scheme = document.querySelector("style")!;

new ResizeObserver(() => {
  const isLonger = root.scrollHeight > root.clientHeight;
  tell({ kind: "height", height: isLonger ? root.scrollHeight : root.getBoundingClientRect().height });
}).observe(root);

addEventListener("message", ({ source, data }: MessageEvent<{ readonly colorScheme?: string }>) => {
  if (source !== top || !data.colorScheme) return;
  scheme.textContent = `:where(html) { color-scheme: ${data.colorScheme}; }`;
});

addEventListener("securitypolicyviolation", ({ blockedURI }) => tell({ kind: "refused", url: blockedURI }));

// A form is for the scripts of its document. Sent away it would only leave an empty frame.
// One that closes its dialog goes nowhere.
addEventListener("submit", (event) => {
  const form = event.target as HTMLFormElement;
  const method = event.submitter?.getAttribute("formmethod") ?? form.getAttribute("method");
  if (method?.toLowerCase() !== "dialog") event.preventDefault();
});

// Scripts click links that stand nowhere, and nobody else would hear of it.
HTMLAnchorElement.prototype.click = function () {
  if (!this.isConnected) this.addEventListener("click", follow, { once: true });
  HTMLElement.prototype.click.call(this);
};
window.open = (address) => {
  Object.assign(document.createElement("a"), { href: address }).click();
  return null;
};
addEventListener("click", follow);

function follow(event: Event): void {
  const link = (event.target as Partial<Element>).closest?.<HTMLAnchorElement>("a[href]");
  if (!link || event.defaultPrevented) return; // the document may do something else instead
  event.preventDefault();
  const place = link.getAttribute("href")!;
  if (/^(blob|data):/.test(link.href)) void handOver(link);
  else if (place.startsWith("#")) goTo(place);
  else if (/^\w+:|^\/\//.test(place)) tell({ kind: "link", url: link.href });
}

function goTo(place: string): void {
  location.href = `about:srcdoc${place}`; // leads there again, too, which a new hash doesn't
  // Shown as a whole, a document is moved by what is around it, which no browser does for an address alone.
  const isWhole = root.scrollHeight <= root.clientHeight;
  if (isWhole) (/^#(?:top)?$/.test(place) ? root : document.querySelector(":target"))?.scrollIntoView();
}

/** A file that the document has made is saved by the page, which takes no larger ones. */
const mostMB = 4;

async function handOver({ href: address, download: name }: HTMLAnchorElement): Promise<void> {
  const file = await (await fetch(address)).blob();
  if (file.size > mostMB * 1e6) return alert(`${name} > ${mostMB} MB`);
  const reader = new FileReader();
  reader.onload = () => tell({ kind: "file", name, url: reader.result });
  reader.readAsDataURL(file);
}
