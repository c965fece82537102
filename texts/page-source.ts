import askUserQuestion from "./source/ask-user-question";
import chat from "./source/chat";
import chatAgent from "./source/chat-agent";
import chatError from "./source/chat-error";
import chatJobs from "./source/chat-jobs";
import chatPreviews from "./source/chat-previews";
import chatScenarios from "./source/chat-scenarios";
import chatSender from "./source/chat-sender";
import chatSkills from "./source/chat-skills";
import chatTools from "./source/chat-tools";
import chatWeb from "./source/chat-web";
import chatWebLanding from "./source/chat-web-landing";
import fileUpload from "./source/file-upload";
import flowComposerChat from "./source/flow-composer-chat";
import imageEditor from "./source/image-editor";
import plotlyFigure from "./source/plotly-figure";
import sharedWords from "./source/shared-words";
import slashCommand from "./source/slash-command";

/**
 * Every text of the pages, in both languages. Pages take only the type from here: their texts come from `languages/`,
 * one language at a time.
 */
export const pageSource = {
  ...askUserQuestion,
  ...chat,
  ...chatAgent,
  ...chatError,
  ...chatJobs,
  ...chatPreviews,
  ...chatScenarios,
  ...chatSender,
  ...chatSkills,
  ...chatTools,
  ...chatWeb,
  ...chatWebLanding,
  ...fileUpload,
  ...flowComposerChat,
  ...imageEditor,
  ...plotlyFigure,
  ...sharedWords,
  ...slashCommand,
};

export type PageSource = typeof pageSource;
