/** Why a reply was stopped: what this client says, and what the service says of itself. */
export const CHAT_ABORT_MESSAGES = {
  user: "Cancelled by user.",
  server: "Interrupted because the server shut down.",
} as const;
