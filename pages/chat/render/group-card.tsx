import { useTranslate } from "#/pages/kit/use-translate";
import type { GroupBubble } from "./bubble";
import { FoldCard } from "./fold-card";
import { MessageBubble } from "./message-bubble";

const icons = {
  planning: "i-hugeicons:note-01",
  "sub-task": "i-hugeicons:robotic",
  todo: "i-hugeicons:task-01",
} as const;

/** Steps of a reply that belong together. */
export function GroupCard({ group: { kind, title, status, children } }: { readonly group: GroupBubble }) {
  const t = useTranslate();
  return (
    <FoldCard
      title={title || t("chat.subtask")}
      icon={icons[kind]}
      status={status}
      isHeldOpen={kind !== "sub-task"}
    >
      {children.length > 0 && children.map((child) => <MessageBubble key={child.key} bubble={child} />)}
    </FoldCard>
  );
}
