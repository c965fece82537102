import { useEffect, useRef } from "react";
import { useNavigate, useParams } from "react-router";
import { persistedCell } from "#/base/persisted-cell";
import type { CloudProject } from "#/pages/client/cloud-project";
import { routes, webIdeProjectPath } from "#/pages/client/routes";
import { toast } from "#/pages/kit/toast";
import { useTranslate } from "#/pages/kit/use-translate";

const lastOpen$ = persistedCell({
  key: "kesh-web-ide-last-project",
  read: (text) => text ?? undefined,
  write: (projectId: string | undefined) => projectId,
});

/**
 * The project that the address names. An address without one gets that of the project last open, or else of the first: a
 * reload finds it again, whatever it is called by then.
 */
export function useShownProject(
  projects: readonly CloudProject[],
  /** Whether these are all there are. */
  isComplete: boolean,
): CloudProject | undefined {
  const t = useTranslate();
  const navigate = useNavigate();
  const { projectId } = useParams();
  const wanted = projects.find(({ id }) => id === (projectId ?? lastOpen$.peek()));
  const shown = projectId === undefined ? (wanted ?? projects[0]) : wanted;
  const shownId = shown?.id;
  const formerId = useRef<string>(undefined);
  useEffect(() => {
    if (shownId === undefined) return;
    formerId.current = shownId;
    lastOpen$.set(shownId);
    if (shownId !== projectId) void navigate(webIdeProjectPath(shownId), { replace: true });
  }, [shownId, projectId, navigate]);

  const isGone = isComplete && projectId !== undefined && !shown;
  useEffect(() => {
    if (!isGone) return;
    // Whoever has deleted it here knows.
    if (formerId.current !== projectId) toast.info(t("webIde.notThere"));
    void navigate(routes.webIde, { replace: true });
  }, [isGone, projectId, navigate, t]);
  return shown;
}
