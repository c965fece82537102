import appLauncher from "./source/app-launcher";
import applets from "./source/applets";
import askUserQuestion from "./source/ask-user-question";
import automation from "./source/automation";
import billing from "./source/billing";
import blockDesigner from "./source/block-designer";
import blockDoc from "./source/block-doc";
import blockPicker from "./source/block-picker";
import blockType from "./source/block-type";
import bootstrapPanel from "./source/bootstrap-panel";
import bootstrapStore from "./source/bootstrap-store";
import builtin from "./source/builtin";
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
import claudeConfig from "./source/claude-config";
import cloudSpaces from "./source/cloud-spaces";
import comment from "./source/comment";
import consoleTexts from "./source/console";
import containerScriptsPanel from "./source/container-scripts-panel";
import containerScriptsService from "./source/container-scripts-service";
import creditBalance from "./source/credit-balance";
import creditInvite from "./source/credit-invite";
import creditUsage from "./source/credit-usage";
import dataViewer from "./source/data-viewer";
import dependencyPanel from "./source/dependency-panel";
import designer from "./source/designer";
import edgeError from "./source/edge-error";
import environmentService from "./source/environment-service";
import errorMessage from "./source/error-message";
import errorNode from "./source/error-node";
import executeStore from "./source/execute-store";
import explorers from "./source/explorers";
import fileUpload from "./source/file-upload";
import flowComposerChat from "./source/flow-composer-chat";
import flowDesigner from "./source/flow-designer";
import imageEditor from "./source/image-editor";
import jol from "./source/jol";
import jsonViewer from "./source/json-viewer";
import layerService from "./source/layer-service";
import marketplace from "./source/marketplace";
import packageApi from "./source/package-api";
import packageDetail from "./source/package-detail";
import packageManagerService from "./source/package-manager-service";
import packageStore from "./source/package-store";
import packagesPanel from "./source/packages-panel";
import plotlyFigure from "./source/plotly-figure";
import preview from "./source/preview";
import publishStore from "./source/publish-store";
import rechargeModal from "./source/recharge-modal";
import ruvaneLogPanel from "./source/ruvane-log-panel";
import ruvaneSessionStore from "./source/ruvane-session-store";
import scriptlet from "./source/scriptlet";
import scriptletBlockExplorer from "./source/scriptlet-block-explorer";
import secretStore from "./source/secret-store";
import secrets from "./source/secrets";
import settings from "./source/settings";
import sharedWords from "./source/shared-words";
import skills from "./source/skills";
import slashCommand from "./source/slash-command";
import slot from "./source/slot";
import slotflowDesigner from "./source/slotflow-designer";
import spaces from "./source/spaces";
import storage from "./source/storage";
import storageModal from "./source/storage-modal";
import subflowDesigner from "./source/subflow-designer";
import timeZone from "./source/time-zone";
import topbar from "./source/topbar";
import tryTexts from "./source/try";
import vault from "./source/vault";
import verifiedUserBadge from "./source/verified-user-badge";
import webIde from "./source/web-ide";
import workspace from "./source/workspace";

/**
 * Every text of the pages, in both languages. Pages take only the type from here: their texts come from `languages/`,
 * one language at a time.
 */
export const pageSource = {
  ...appLauncher,
  ...applets,
  ...askUserQuestion,
  ...automation,
  ...billing,
  ...blockDesigner,
  ...blockDoc,
  ...blockPicker,
  ...blockType,
  ...bootstrapPanel,
  ...bootstrapStore,
  ...builtin,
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
  ...claudeConfig,
  ...cloudSpaces,
  ...comment,
  ...consoleTexts,
  ...containerScriptsPanel,
  ...containerScriptsService,
  ...creditBalance,
  ...creditInvite,
  ...creditUsage,
  ...dataViewer,
  ...dependencyPanel,
  ...designer,
  ...edgeError,
  ...environmentService,
  ...errorMessage,
  ...errorNode,
  ...executeStore,
  ...explorers,
  ...fileUpload,
  ...flowComposerChat,
  ...flowDesigner,
  ...imageEditor,
  ...jol,
  ...jsonViewer,
  ...layerService,
  ...marketplace,
  ...packageApi,
  ...packageDetail,
  ...packageManagerService,
  ...packageStore,
  ...packagesPanel,
  ...plotlyFigure,
  ...preview,
  ...publishStore,
  ...rechargeModal,
  ...ruvaneLogPanel,
  ...ruvaneSessionStore,
  ...scriptlet,
  ...scriptletBlockExplorer,
  ...secretStore,
  ...secrets,
  ...settings,
  ...sharedWords,
  ...skills,
  ...slashCommand,
  ...slot,
  ...slotflowDesigner,
  ...spaces,
  ...storage,
  ...storageModal,
  ...subflowDesigner,
  ...timeZone,
  ...topbar,
  ...tryTexts,
  ...vault,
  ...verifiedUserBadge,
  ...webIde,
  ...workspace,
};

export type PageSource = typeof pageSource;
