/*
 * Renders one row over a real ProjectsStore with a faked service, then opens, renames and deletes
 * through the buttons as a user would.
 */
import { fireEvent, screen } from "@testing-library/react";
import { afterEach, expect, test, vi } from "vitest";
import { toasts$ } from "#/pages/kit/toast";
import { leaveUser, press, renderForUser } from "#/pages/session/render-for-user";
import { ProjectRow } from "./project-row";
import { ProjectsStore } from "./projects-store";

afterEach(leaveUser);

test("a workflow opens, gets the name that was written, and only one that is gone is said to be deleted", async () => {
  vi.spyOn(console, "warn").mockReturnValue();
  // Only the first deletion fails, so the loop at the end sees a refusal first and a success on
  // the second try.
  const service = {
    updateProject: vi.fn(async () => {}),
    deleteProject: vi.fn(async () => {}).mockRejectedValueOnce(new Error("The service is busy")),
  };
  const projectsStore = new ProjectsStore(service as never);
  const open = vi.fn();
  const project = { id: "tea", name: "Tea" } as never;
  await renderForUser(<ProjectRow current project={project} onOpen={open} />, { projectsStore });
  // Reads the newest toast, since older ones may still be in the list.
  const said = () => toasts$.peek().at(-1)?.content;

  await press("Tea");
  expect(open).toHaveBeenCalledWith(project);
  await press("Details");
  await press("Rename", "menuitem");
  fireEvent.change(screen.getByRole("textbox"), { target: { value: "Green tea" } });
  // The menu item and the dialog's button bear the same word. Without a role given, this one means
  // the button.
  await press("Rename");
  expect(service.updateProject).toHaveBeenCalledWith("tea", { name: "Green tea" });

  // After the refusal the row must still be there, or the second round would find nothing to
  // press.
  for (const outcome of ["The service is busy", "Project deleted successfully"]) {
    await press("Details");
    await press("Delete", "menuitem");
    await press("Delete");
    expect(said()).toContain(outcome);
  }
});
