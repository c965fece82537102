import type { TextSource } from "../../text-source";

export default {
  icon: { en: "Icon", zh: "图标" },
  custom: { en: "Custom", zh: "自定义" },
  random: { en: "Random", zh: "随机" },
  filter: { en: "Filter...", zh: "搜索..." },
  submit: { en: "Submit", zh: "提交" },
  cancel: { en: "Cancel", zh: "返回重新选择" },
  more: { en: "More...", zh: "更多..." },
  "crop-placeholder": { en: "Drop or click to upload image", zh: "拖拽或点击上传图片" },
  color: { en: "Color", zh: "颜色" },
  close: { en: "Close", zh: "关闭" },
  loading: { en: "Loading...", zh: "加载中..." },
} as const satisfies TextSource;
