import { isIconSpec } from "#/pages/client/icon-spec";
import { DesignerIcon } from "#/pages/kit/icons/designer-icon";

interface AgentIconProps {
  readonly icon: string | undefined;
}

/** The picture of an agent, or the one that all have in common. */
export function AgentIcon({ icon }: AgentIconProps) {
  return (
    <DesignerIcon
      src={isIconSpec(icon) ? icon : undefined}
      fallback={<i className="i-hugeicons:headset" aria-hidden />}
    />
  );
}
