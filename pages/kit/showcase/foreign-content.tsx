/*
 * Shows documents with scripts of their own inside `ForeignFrame`, and lets one switch between
 * them. The frame reports a height through `onHeight`, and the box around it takes that height.
 */
import { useState } from "react";
import { Choice } from "../fields/choice";
import { ForeignFrame } from "../foreign-frame";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * The first one has a link to follow and a button that counts its clicks, which shows whether
 * scripts run. The second posts 999 messages to the topmost window at every tick of a timer, to
 * try how the page bears a flood of them.
 */
const documents = {
  "A document": `<h3>A document</h3><p>It has <a href="https://example.com/">a link</a>, and counts
    <button onclick="this.textContent = ++count">0</button></p><script>let count = 0</script>`,
  "A hostile one":
    "<script>setInterval(() => { for (let i = 0; i < 999; i++) top.postMessage(i, '*') })</script>",
};

export function ForeignContent() {
  // The box has no height until the first report. After a switch it keeps the last height until
  // another one is reported.
  const [height, setHeight] = useState(0);
  const [shown, setShown] = useState<keyof typeof documents>("A document");
  return (
    <Specimen title="Foreign content">
      <div className={styles.list}>
        <Choice
          aria-label="Document"
          value={shown}
          options={Object.keys(documents).map((name) => ({ value: name as typeof shown, label: name }))}
          onChange={setShown}
        />
        <div style={{ height }}>
          <ForeignFrame html={documents[shown]} title={shown} onHeight={setHeight} />
        </div>
      </div>
    </Specimen>
  );
}
