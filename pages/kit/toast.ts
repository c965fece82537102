import { message } from "antd";

/** A line that appears at the top of the window and leaves by itself. */
export const toast = {
  success: (text: string) => void message.success(text),
  error: (text: string) => void message.error(text),
  info: (text: string) => void message.info(text),
};
