/*
 * Words an image editor in English and Chinese, and also the instructions that go with an edit.
 * Tool names, buttons, region notes and status messages speak to the user. The entries ending in
 * Line, and those under region and outpaint that begin with prompt, are phrased for a model
 * instead. They are separate sentences for mode, region, size, attachments and the user's own
 * words, so a request can be made up of those that apply. Rewording one of them changes what the
 * model is told, not just what a screen shows.
 */
import type { TextSource } from "../text-source";

/**
 * The percent signs belong to the texts, so the values are bare numbers: left 10 and top 20 give
 * "left 10%, top 20%". region.none and region.selected tell the user what promptNone and
 * promptSelected tell the model, so keep each pair in step. promptByHighlight gives no numbers and
 * relies on the order of attachments: the source image first, the annotated one second. In any
 * other order these sentences point to the wrong picture. Field names in backticks stay the same
 * in the Chinese, since they refer to the action's schema.
 */
export default {
  "imageEditor.empty": { en: "No editable image found.", zh: "没有可编辑的图片。" },
  "imageEditor.previewAlt": { en: "Image to edit", zh: "待编辑的图片" },
  "imageEditor.brush": { en: "Brush", zh: "画笔" },
  "imageEditor.enhance.prefillText": { en: "Make this image clearer", zh: "把这张图片变清晰" },
  "imageEditor.tools.smart": { en: "Smart edit", zh: "智能编辑" },
  "imageEditor.tools.inpaint": { en: "Inpaint region", zh: "局部重绘" },
  "imageEditor.tools.outpaint": { en: "Outpaint", zh: "扩图" },
  "imageEditor.tools.erase": { en: "Erase", zh: "擦除" },
  "imageEditor.tools.enhance": { en: "Enhance", zh: "变清晰" },
  "imageEditor.outpaint.back": { en: "Back to tools", zh: "返回工具" },
  "imageEditor.outpaint.ratios.origin": { en: "Original ratio", zh: "原始比例" },
  "imageEditor.outpaint.promptRatio": { en: "Outpaint ratio: {{ratio}}", zh: "扩图比例：{{ratio}}" },
  "imageEditor.outpaint.promptPlacement": {
    en: "Outpaint expansion relative to the original image: left {{left}}%, right {{right}}%, top {{top}}%, bottom {{bottom}}%.",
    zh: "扩图相对原图的扩展范围：左 {{left}}%，右 {{right}}%，上 {{top}}%，下 {{bottom}}%。",
  },
  "imageEditor.toolbar.rotateLeft": { en: "Rotate left", zh: "向左旋转" },
  "imageEditor.toolbar.rotateRight": { en: "Rotate right", zh: "向右旋转" },
  "imageEditor.toolbar.undo": { en: "Undo", zh: "撤销" },
  "imageEditor.toolbar.redo": { en: "Redo", zh: "重做" },
  "imageEditor.toolbar.clear": { en: "Clear selection", zh: "清除选区" },
  "imageEditor.toolbar.download": { en: "Download", zh: "下载" },
  "imageEditor.toolbar.backToChat": { en: "Back to chat", zh: "返回聊天" },
  "imageEditor.region.none": {
    en: "No region selected. The whole image will be edited.",
    zh: "未选择区域，将编辑整张图片。",
  },
  "imageEditor.region.selected": {
    en: "Selected region: left {{left}}%, top {{top}}%, width {{width}}%, height {{height}}%.",
    zh: "已选区域：左 {{left}}%，上 {{top}}%，宽 {{width}}%，高 {{height}}%。",
  },
  "imageEditor.region.promptNone": { en: "Edit region: whole image.", zh: "编辑区域：整张图片。" },
  "imageEditor.region.promptSelected": {
    en: "Edit region (relative): left {{left}}%, top {{top}}%, width {{width}}%, height {{height}}%.",
    zh: "编辑区域（相对坐标）：左 {{left}}%，上 {{top}}%，宽 {{width}}%，高 {{height}}%。",
  },
  "imageEditor.region.promptByHighlight": {
    en: "Edit region: follow the highlighted area in the second image only. Everything outside the highlight must stay unchanged.",
    zh: "编辑区域：仅参考第二张图片中的高亮区域。高亮外的内容必须保持不变。",
  },
  "imageEditor.prompt.label": { en: "Edit prompt", zh: "编辑提示词" },
  "imageEditor.prompt.placeholder": { en: "Edit this image...", zh: "描述你想怎样修改这张图片..." },
  "imageEditor.prompt.defaultInstruction": {
    en: "Process the image with the current mode ({{tool}}).",
    zh: "使用当前模式（{{tool}}）处理图片。",
  },
  "imageEditor.prompt.modeLine": { en: "Edit mode: {{tool}}", zh: "编辑模式：{{tool}}" },
  "imageEditor.prompt.connectorActionLine": {
    en: "Required tool: call Connector tool `{{toolName}}` for this image edit and execute action `{{actionId}}`.",
    zh: "指定工具：本次图片编辑必须调用 Connector 工具 `{{toolName}}`，并执行 action `{{actionId}}`。",
  },
  "imageEditor.prompt.connectorSchemaLine": {
    en: "If fields need confirmation, inspect only this Connector action schema. Do not use ZAVIK packages, blocks, or cloud tasks.",
    zh: "执行前如需确认字段，只查看这个 Connector action 的真实 schema；不要使用 ZAVIK package、block 或 cloud task。",
  },
  "imageEditor.prompt.connectorInputLine": {
    en: 'Connector input must include at least `model: "gpt-image-2"`, `prompt`, and the action schema\'s `images` field. Pass only fields supported by the schema.',
    zh: 'Connector input 至少包含 `model: "gpt-image-2"`、`prompt`，以及 action schema 中的 `images` 字段；只传 schema 明确支持的字段。',
  },
  "imageEditor.prompt.connectorImageInputLine": {
    en: 'Image input: convert the current image attachment into `{ "image_url": "..." }` entries in `images`; keep the first attachment as the source image.',
    zh: '图片输入：把当前图片附件转换为 `images` 数组中的 `{ "image_url": "..." }`；第一张附件必须作为源图。',
  },
  "imageEditor.prompt.connectorResultLine": {
    en: "After submitting, wait for the async action result and present the generated image as the final response.",
    zh: "提交后等待异步 action 的结果，并把生成图片作为最终答复展示。",
  },
  "imageEditor.prompt.connectorOutpaintSizeLine": {
    en: "Outpaint size hint: target an output around {{size}} pixels, using supported Connector action fields or the prompt to express the size.",
    zh: "扩图尺寸提示：目标结果约为 {{size}} 像素，请在 Connector action 支持的字段或 prompt 中表达该尺寸要求。",
  },
  "imageEditor.prompt.annotatedAttachmentLine": {
    en: "Attachment note: the second image is a visual annotation. Only the highlighted red region may be edited; everything else must stay unchanged.",
    zh: "附件说明：第二张图片是可视化标注图，只有红色高亮区域允许编辑，其余内容必须保持不变。",
  },
  "imageEditor.prompt.userLine": { en: "User instruction: {{prompt}}", zh: "用户说明：{{prompt}}" },
  "imageEditor.actions.submit": { en: "Send edit request", zh: "发送编辑请求" },
  "imageEditor.actions.eraseSubmit": { en: "Erase selected area", zh: "擦除所选区域" },
  "imageEditor.actions.outpaintSubmit": { en: "Generate with new size", zh: "按新尺寸生成" },
  "imageEditor.actions.enhanceSubmit": { en: "Enhance image clarity", zh: "提升图片清晰度" },
  "imageEditor.messages.promptRequired": {
    en: "Please enter an edit prompt first.",
    zh: "请先输入编辑提示词。",
  },
  "imageEditor.messages.selectionRequired": {
    en: "Please highlight an edit region first.",
    zh: "请先涂抹要编辑的区域。",
  },
  "imageEditor.messages.requestInProgress": {
    en: "This conversation is still running. Please wait.",
    zh: "当前对话仍在进行中，请稍候。",
  },
  "imageEditor.messages.compressingImage": { en: "Compressing image...", zh: "正在压缩图片..." },
  "imageEditor.messages.uploadingImage": { en: "Uploading image...", zh: "正在上传图片..." },
  "imageEditor.messages.submittingRequest": { en: "Sending edit request...", zh: "正在发送编辑请求..." },
  "imageEditor.messages.submitSuccess": { en: "Image edit request sent.", zh: "图片编辑请求已发送。" },
  "imageEditor.messages.waitingForResult": {
    en: "Waiting for the generated image...",
    zh: "正在等待图片生成...",
  },
  "imageEditor.messages.submitError": {
    en: "Failed to send request. Please try again.",
    zh: "请求发送失败，请重试。",
  },
  "imageEditor.messages.downloadError": {
    en: "Failed to download image. Please try again.",
    zh: "图片下载失败，请重试。",
  },
} as const satisfies TextSource;
