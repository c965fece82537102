import { useEffect, useState } from "react";
import { useNavigate, useParams } from "react-router";
import { webIdeProjectPath } from "#/pages/client/routes";
import type { CloudProject } from "#/pages/client/cloud-project";
import { projectsServiceOf } from "#/pages/flow/workspace/project/projects-service";
import { Button } from "#/pages/kit/button";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { EditorPane } from "./editor-pane";
import type { OpenIde } from "./open-ide";
import { useOpenIde } from "./use-open-ide";

/** The user's workflows, and the designer of the chosen one. */
export function PageWebIde() {
  const projects = projectsServiceOf(useWebStore());
  const [list, setList] = useState<readonly CloudProject[]>([]);
  const { projectId } = useParams();
  const navigate = useNavigate();
  useEffect(() => void projects.listProjects().then((all) => setList([...all.values()])), [projects]);
  return (
    <div style={{ display: "flex", height: "100%" }}>
      <div>
        {list.map(({ id, name }) => (
          <Button key={id} onClick={() => void navigate(webIdeProjectPath(id))}>
            {name}
          </Button>
        ))}
        <Button
          onClick={async () => {
            const { id } = await projects.createProject({ name: "New" });
            void navigate(webIdeProjectPath(id));
          }}
        >
          +
        </Button>
      </div>
      {projectId && <Project key={projectId} projectId={projectId} />}
    </div>
  );
}

function Project({ projectId }: { readonly projectId: string }) {
  const opening = useOpenIde(projectId);
  return opening.kind === "open" ? <Layout open={opening} /> : opening.kind;
}

function Layout({ open }: { readonly open: OpenIde }) {
  const { project, ide } = open;
  const blocks = useValue(project.workspace.packageMeta.subflowBlocks.byName.$);
  return (
    <>
      <div>
        {[...blocks.values()].map(({ manifestName, manifestPath }) => (
          <Button key={manifestPath} onClick={() => void ide.openResource(manifestPath)}>
            {manifestName}
          </Button>
        ))}
        <Button onClick={() => void project.editor.createSubflow(`subflow${blocks.size + 1}`)}>+</Button>
      </div>
      <div style={{ flex: 1 }}>
        <EditorPane open={open} />
      </div>
    </>
  );
}
