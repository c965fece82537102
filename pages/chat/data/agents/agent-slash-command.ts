/** A command that the user types in the place of a message. */
export interface AgentSlashCommand {
  readonly type: "create-agent" | "edit-agent";
  /** What follows the command. */
  readonly argument: string;
  readonly originalText: string;
}

const commands: readonly (readonly [text: string, type: AgentSlashCommand["type"]])[] = [
  ["/create-agent", "create-agent"],
  ["/创建专家", "create-agent"],
  ["/new-agent", "create-agent"],
  ["/新建专家", "create-agent"],
  ["/edit-agent", "edit-agent"],
  ["/修改专家", "edit-agent"],
  ["/编辑专家", "edit-agent"],
];

/** The command that a text begins with; nothing for an ordinary message. */
export function parseAgentSlashCommand(originalText: string): AgentSlashCommand | undefined {
  const text = originalText.trim();
  const found = commands.find(([command]) => text.startsWith(command));
  if (!found) return undefined;
  const [command, type] = found;
  return { type, argument: text.slice(command.length).trim(), originalText };
}
