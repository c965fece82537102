/** What marks good and bad news, in notes and in toasts. */
export const noticeIcons = {
  info: "i-hugeicons:information-circle",
  success: "i-hugeicons:checkmark-circle-02",
  warning: "i-hugeicons:alert-02",
  danger: "i-hugeicons:alert-circle",
};
