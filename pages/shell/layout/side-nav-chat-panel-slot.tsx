/** The place of the user's conversations, which come with the chat's page. */
export function SideNavChatPanelSlot() {
  return null;
}
