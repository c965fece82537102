/*
 * Gathers the text tables of the separate areas into one flat object, whose keys are the full
 * names such as "appLauncher.title". The modules of languages/ cut a single language out of this
 * object at build time, while page-texts.ts takes just its type to say which keys exist. A table
 * counts for the pages once it is both imported and spread here; an import alone adds nothing.
 * Spreading doesn't complain about a key that two tables share: the later one silently wins, so
 * the prefixes of the keys have to keep the tables apart.
 */
import appLauncher from "./source/app-launcher";
import applets from "./source/applets";
import askUserQuestion from "./source/ask-user-question";
import billing from "./source/billing";
import blockDesigner from "./source/block-designer";
import blockDoc from "./source/block-doc";
import blockPicker from "./source/block-picker";
import blockType from "./source/block-type";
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
import creditInvite from "./source/credit-invite";
import creditUsage from "./source/credit-usage";
import designer from "./source/designer";
import edgeError from "./source/edge-error";
import errorMessage from "./source/error-message";
import errorNode from "./source/error-node";
import explorers from "./source/explorers";
import fileUpload from "./source/file-upload";
import flowComposerChat from "./source/flow-composer-chat";
import flowDesigner from "./source/flow-designer";
import imageEditor from "./source/image-editor";
import jol from "./source/jol";
import jsonViewer from "./source/json-viewer";
import packageDetail from "./source/package-detail";
import packageStore from "./source/package-store";
import packagesPanel from "./source/packages-panel";
import plotlyFigure from "./source/plotly-figure";
import preview from "./source/preview";
import publishStore from "./source/publish-store";
import scriptlet from "./source/scriptlet";
import secrets from "./source/secrets";
import settings from "./source/settings";
import sharedWords from "./source/shared-words";
import slot from "./source/slot";
import storage from "./source/storage";
import topbar from "./source/topbar";
import tryTexts from "./source/try";
import vault from "./source/vault";
import verifiedUserBadge from "./source/verified-user-badge";
import webIde from "./source/web-ide";

/**
 * Every text of the pages, in both languages. Pages take only the type from here: their texts come from `languages/`,
 * one language at a time.
 */
export const pageSource = {
  ...appLauncher,
  ...applets,
  ...askUserQuestion,
  ...billing,
  ...blockDesigner,
  ...blockDoc,
  ...blockPicker,
  ...blockType,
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
  ...creditInvite,
  ...creditUsage,
  ...designer,
  ...edgeError,
  ...errorMessage,
  ...errorNode,
  ...explorers,
  ...fileUpload,
  ...flowComposerChat,
  ...flowDesigner,
  ...imageEditor,
  ...jol,
  ...jsonViewer,
  ...packageDetail,
  ...packageStore,
  ...packagesPanel,
  ...plotlyFigure,
  ...preview,
  ...publishStore,
  ...scriptlet,
  ...secrets,
  ...settings,
  ...sharedWords,
  ...slot,
  ...storage,
  ...topbar,
  ...tryTexts,
  ...vault,
  ...verifiedUserBadge,
  ...webIde,
};

/**
 * Follows the object above, so a key added, renamed or removed in a spread table changes what
 * PageTranslate and PageTextKey accept, without a second list to maintain. Import it with "import
 * type", as page-texts.ts does: such an import is erased when compiled, whereas a plain import of
 * pageSource would pull the sources of both languages into the page.
 */
export type PageSource = typeof pageSource;
