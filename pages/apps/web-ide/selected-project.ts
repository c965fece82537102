interface ProjectChoice {
  readonly availableProjectIds: readonly string[];
  readonly routeProjectId?: string;
  /** One that has just been created. */
  readonly pendingSelectedProjectId?: string;
}

/** The project to show, and to name in the page's address. @public */
export function resolveSelectedProject(from: ProjectChoice): string | undefined {
  const { availableProjectIds, routeProjectId, pendingSelectedProjectId } = from;
  const wanted = [routeProjectId, pendingSelectedProjectId];
  return wanted.find((id) => id && availableProjectIds.includes(id)) ?? availableProjectIds[0];
}
