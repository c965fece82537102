/*
 * Mounts a designer canvas in the page's root element and gives a test the means to drive it.
 * `open` has to come first: it builds the test project, keeps that project in a module variable
 * and hands the designers `happened` to subscribe to. From then on `play` sends run events to them
 * through `happened`, and `readFile` reads from the same project, so a test sees what an edit on
 * the canvas has left in the files.
 */
import { createRoot } from "react-dom/client";
import { MemoryRouter } from "react-router";
import "virtual:uno.css";
import { createEvent, sendEvent } from "#/base/callable-event";
import { cell } from "#/base/cell";
import { ThemeService } from "#/pages/client/theme-service";
import { guestUser } from "#/pages/client/user-profile";
import { Designers } from "#/pages/designer/blocks/designers";
import { DesignerCanvas } from "#/pages/designer/canvas/designer-canvas";
import { SectionViewsContext } from "#/pages/designer/canvas/sections/section-view";
import { sectionViews } from "#/pages/designer/canvas/sections/section-views";
import { TaskBlockCanvas } from "#/pages/designer/canvas/task-block-canvas";
import type { DesignerServices } from "#/pages/designer/core/designer-services";
import type { RunEvent, RunRecord } from "#/pages/designer/core/run/run-event";
import { openTestDesigners } from "#/pages/designer/core/test-designer";
import { showTheme } from "#/pages/kit/theme/show-theme";
import { ThemeProvider } from "#/pages/kit/theme/theme-provider";
import { UserProfileContext } from "#/pages/session/use-user-profile";
import { WebStoreProvider } from "#/pages/session/web-store-provider";
import type { Language } from "#/texts/language";
import { createPageI18n } from "#/texts/page-texts";

const happened = createEvent<RunRecord>();
/**
 * Goes on counting across calls of `play`, so that no two records share an id: two events in a
 * first call get r1 and r2, and the next call begins at r3.
 */
let count = 0;
/**
 * Unset until `open` has its project, so `readFile` throws before that. Another `open` replaces
 * it.
 */
let project: DesignerServices["project"];

interface Options {
  /** The files of the project, of which the subflow "main" shows. */
  readonly files: Readonly<Record<string, string>>;
  /** The name of a task block that shows by itself, in place of the subflow. */
  readonly taskBlock?: string;
  readonly language?: Language;
  readonly scheme?: "light" | "dark";
}

/** A subflow on its canvas, without the program around it, in a project whose runs the test plays. */
export async function open(options: Options): Promise<void> {
  const { files, taskBlock = "", language = "en", scheme = "light" } = options;
  const theme = new ThemeService({ prefersColorScheme$: cell(scheme) });
  showTheme(theme);
  const { packageMeta, services } = await openTestDesigners(files);
  project = services.project;
  // The check of handles by schema answers at once with an empty object; the other services of
  // handles stay as they are.
  const handles = { ...services.handles, checkBySchema: () => Promise.resolve({}) };
  // No earlier run is found and none counts as a rerun, so the runs that these designers hear of
  // are those that `play` sends.
  const designers = new Designers(
    { ...services, handles },
    { subscribe: happened, lastRun: () => Promise.resolve([]), isRerun: () => false },
  );
  // When this finds no block, the subflow "main" is shown, so a misspelt task block raises no
  // error here.
  const block = packageMeta.taskBlocks.byName.peek(taskBlock);
  // The texts are awaited before `render` is called, but React draws later than that call. When
  // `open` resolves the canvas may not be there yet, and a test has to wait for what it looks for.
  createRoot(document.getElementById("root")!).render(
    <ThemeProvider theme={theme} i18n={await createPageI18n(language)}>
      <UserProfileContext value={guestUser}>
        <WebStoreProvider>
          <SectionViewsContext value={sectionViews}>
            <MemoryRouter>
              <div style={{ height: "100vh" }}>
                {block ? (
                  <TaskBlockCanvas designer={designers.openTaskBlock(block)} />
                ) : (
                  <DesignerCanvas designer={designers.open(packageMeta.subflowBlocks.byName.peek("main")!)} />
                )}
              </div>
            </MemoryRouter>
          </SectionViewsContext>
        </WebStoreProvider>
      </UserProfileContext>
    </ThemeProvider>,
  );
}

/** Lets a run on this machine tell what happens. */
export function play(events: readonly RunEvent[]): void {
  for (const event of events) sendEvent(happened, { id: `r${++count}`, event });
}

/** What a file of the project holds now. */
export function readFile(path: string): string | undefined {
  return project.files.read(path);
}
