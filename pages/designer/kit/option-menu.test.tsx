/*
 * Checks through DesignerSelect that a long list is drawn only in part and that a search still
 * covers all of it.
 */
import { fireEvent, screen } from "@testing-library/react";
import { expect, test } from "vitest";
import { noop } from "#/base/noop";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { DesignerSelect } from "./designer-select";

test("of thousands of options a menu draws the first and the chosen one, and a search finds the others", async () => {
  // The chosen v2500 lies far behind the first options, so it is drawn in addition to them: 200
  // and 1 make 201, which leaves 3000 - 201 = 2799 for the foot.
  const options = Array.from({ length: 3000 }, (_, index) => ({ value: `v${index}`, label: `Tea ${index}` }));
  const { container } = renderInEnglish(<DesignerSelect value="v2500" options={options} onChange={noop} />);
  fireEvent.click(container.querySelector("button")!);
  await screen.findByText("2799 more");
  const drawn = () => document.querySelectorAll("[data-slot=menu-item]").length;
  expect(drawn()).toBe(201);
  fireEvent.change(document.querySelector("input")!, { target: { value: "tea 2999" } });
  await screen.findByText("Tea 2999");
  expect(drawn()).toBe(1);
});
