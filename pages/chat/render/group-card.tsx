import type { ReactNode } from "react";
import { useTranslate } from "#/pages/kit/use-translate";
import type { GroupBubble } from "./bubble";
import { FoldCard } from "./fold-card";

const icons = {
  planning: "i-codicon:note",
  "sub-task": "i-hugeicons:robotic",
  todo: undefined, // tells its status, as the list of these steps does
} as const;

interface GroupCardProps {
  readonly bubble: GroupBubble;
  /** The steps, drawn; nothing when there are none. */
  readonly children: ReactNode;
}

/** Steps of a reply that belong together. */
export function GroupCard({ bubble: { kind, title, status }, children }: GroupCardProps) {
  const t = useTranslate();
  return (
    <FoldCard
      title={title || t("chat.subtask")}
      icon={icons[kind]}
      status={status}
      isHeldOpen={kind !== "sub-task"}
    >
      {children}
    </FoldCard>
  );
}
