/*
 * Pins down how the source of a diagram is rewritten before it is drawn: each row holds a source
 * and the exact text expected for it, spaces included.
 */
import { expect, test } from "vitest";
import { drawableSource } from "./diagram-source";

// Rows with two equal sides show what must stay as it is, such as a fill that already has a colour
// for its words. Where a label gets quotes around it, those inside become #quot; or they would end
// it early. The pale #f9f gets dark words, navy white ones.
test.each([
  ["A[<b>Tea</b><br/>green]", "A[Tea<br/>green]"],
  ["A[fa:fa-user User]", "A[User]"],
  ["A{x > 0?<br/>x<9?} -->|x >= 1| B -->|no| C", "A{x #gt; 0?<br/>x#lt;9?} -->|x #gt;= 1| B -->|no| C"],
  ['A["a|b > c"] -- x > 2 --> B>tag] --> C', 'A["a|b #gt; c"] -- x #gt; 2 --> B>tag] --> C'],
  [
    'graph LR\nA[Tea (hot)] -->|"no"| B{a "b"?} -->|c (d)| C[(e)] --> D["f[g(h)]"]',
    'graph LR\nA["Tea (hot)"] -->|"no"| B{"a #quot;b#quot;?"} -->|"c (d)"| C[(e)] --> D["f[g(h)]"]',
  ],
  ["classDiagram\nA : f(a[0 (b)])", "classDiagram\nA : f(a[0 (b)])"],
  ["A --- B ==> C --- D", "A --- B ==> C --- D"],
  ["style A fill:#f9f,stroke:#333", "style A fill:#f9f,color:#172033,stroke:#333"],
  ["  classDef cold stroke:#fff, fill:navy;", "  classDef cold stroke:#fff, fill:navy,color:#ffffff;"],
  ["style A fill:#f9f,color:red", "style A fill:#f9f,color:red"],
  ["style A fill:none", "style A fill:none"],
  ["classDef a fill:rgb(1,2,3)", "classDef a fill:rgb(1,2,3)"],
])("%s is drawn as %s", (source, drawn) => {
  expect(drawableSource(source)).toBe(drawn);
});
