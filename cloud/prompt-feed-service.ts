/*
 * Serves one fixed list of prompts for pictures, made by combining each style with each place. The
 * list is built once, when the service is created, and each request gets the same one. Titles and
 * prompts are put together in English and Chinese from the two tables, so a new row in either adds
 * a whole series of items. The addresses of the pictures come from the deployment's settings and
 * the English title.
 */
import type { DeploymentSettings } from "#/contracts/deployment";
import { pictureAddress } from "./chat/pictures";
import { createRoutes } from "./http/routes";
import type { Localized } from "./localized";
import type { CloudService } from "./service";

const places = [
  { en: "A mountain lake", zh: "高山湖泊" },
  { en: "A fjord in Norway", zh: "挪威峡湾" },
  { en: "West Lake in Hangzhou", zh: "杭州西湖" },
  { en: "The Li River near Guilin", zh: "桂林漓江" },
  { en: "A loch in the Highlands", zh: "苏格兰高地的湖" },
  { en: "A bay in Hokkaido", zh: "北海道的海湾" },
  { en: "Lake Como", zh: "科莫湖" },
  { en: "A reservoir in the Andes", zh: "安第斯山间的水库" },
  { en: "Qinghai Lake", zh: "青海湖" },
  { en: "An island seen from the ferry", zh: "渡轮上望见的小岛" },
  { en: "The far shore of Lake Baikal", zh: "贝加尔湖的对岸" },
  { en: "A valley flooded by spring rain", zh: "春雨淹没的山谷" },
];

/**
 * The texts are parts of sentences: `en` follows the place and a comma, and `detail.en` follows
 * the word "with". A new style has to fit both spots.
 */
const styles: readonly { en: string; zh: string; detail: Localized; isUpright?: boolean }[] = [
  {
    en: "cut from paper",
    zh: "剪纸风格",
    detail: { en: "layers with soft shadows", zh: "层层叠叠，阴影柔和" },
  },
  { en: "as a woodblock print", zh: "木版画风格", detail: { en: "few flat colours", zh: "色块简洁" } },
  {
    en: "as a travel poster",
    zh: "旅行海报风格",
    detail: { en: "room for a title", zh: "留出标题的位置" },
    isUpright: true,
  },
  { en: "in soft pastels", zh: "粉彩风格", detail: { en: "hazy hills", zh: "远山朦胧" } },
  {
    en: "for a phone's background",
    zh: "手机壁纸",
    detail: { en: "an empty sky", zh: "天空留白" },
    isUpright: true,
  },
];

/** Prompts for pictures, more than the client shows. */
export function createPromptFeedService(settings: DeploymentSettings): CloudService {
  // Five styles times twelve places give 60 items, grouped by style. Row and column are indexes
  // into the tables, so reordering a table changes which item an id means.
  const items = styles.flatMap((style, row) =>
    places.map((place, column) => {
      // The first item is "A mountain lake, cut from paper". The Chinese text uses the full-width
      // comma, here and in the prompt.
      const title = { en: `${place.en}, ${style.en}`, zh: `${place.zh}，${style.zh}` };
      const prompt = {
        en: `Draw this: ${title.en}, with ${style.detail.en}, calm water and no people.`,
        zh: `画一幅画：${title.zh}，${style.detail.zh}，水面平静，没有人物。`,
      };
      // Both sizes grow from one ratio, so the thumbnail has the shape of the full picture: 1024
      // by 768 and 320 by 240, or 768 by 1024 and 240 by 320 for upright styles.
      const [width, height] = style.isUpright ? [3, 4] : [4, 3];
      // The ids run from `landscape-0-0` to `landscape-4-11`. The views are computed as well and
      // fall with row and column, from 4800 down to 2993 for the last item, so they stay positive
      // with tables of this size.
      return {
        id: `landscape-${row}-${column}`,
        title: title.en,
        titleVariants: title,
        prompt: prompt.en,
        promptVariants: prompt,
        images: [
          {
            full: pictureAddress(settings, title.en, width * 256, height * 256),
            thumb: pictureAddress(settings, title.en, width * 80, height * 80),
          },
        ],
        model: "gpt-image-2",
        metrics: { views: 4800 - 240 * row - 77 * column },
      };
    }),
  );
  return createRoutes("prompt-feed", {
    "GET /_data/latest-prompts.json": () => ({ json: { items } }),
  });
}
