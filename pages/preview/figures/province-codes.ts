import { plainText } from "#/base/read-options";

/** The provinces of China: their codes, with the ISO code, the short and the full name by which figures know them. */
const provinces: Readonly<Record<number, readonly string[]>> = {
  110000: ["CN-BJ", "北京", "北京市"],
  120000: ["CN-TJ", "天津", "天津市"],
  130000: ["CN-HE", "河北", "河北省"],
  140000: ["CN-SX", "山西", "山西省"],
  150000: ["CN-NM", "内蒙古", "内蒙古自治区"],
  210000: ["CN-LN", "辽宁", "辽宁省"],
  220000: ["CN-JL", "吉林", "吉林省"],
  230000: ["CN-HL", "黑龙江", "黑龙江省"],
  310000: ["CN-SH", "上海", "上海市"],
  320000: ["CN-JS", "江苏", "江苏省"],
  330000: ["CN-ZJ", "浙江", "浙江省"],
  340000: ["CN-AH", "安徽", "安徽省"],
  350000: ["CN-FJ", "福建", "福建省"],
  360000: ["CN-JX", "江西", "江西省"],
  370000: ["CN-SD", "山东", "山东省"],
  410000: ["CN-HA", "河南", "河南省"],
  420000: ["CN-HB", "湖北", "湖北省"],
  430000: ["CN-HN", "湖南", "湖南省"],
  440000: ["CN-GD", "广东", "广东省"],
  450000: ["CN-GX", "广西", "广西壮族自治区"],
  460000: ["CN-HI", "海南", "海南省"],
  500000: ["CN-CQ", "重庆", "重庆市"],
  510000: ["CN-SC", "四川", "四川省"],
  520000: ["CN-GZ", "贵州", "贵州省"],
  530000: ["CN-YN", "云南", "云南省"],
  540000: ["CN-XZ", "西藏", "西藏自治区"],
  610000: ["CN-SN", "陕西", "陕西省"],
  620000: ["CN-GS", "甘肃", "甘肃省"],
  630000: ["CN-QH", "青海", "青海省"],
  640000: ["CN-NX", "宁夏", "宁夏回族自治区"],
  650000: ["CN-XJ", "新疆", "新疆维吾尔自治区"],
  710000: ["CN-TW", "台湾", "台湾省"],
  810000: ["CN-HK", "香港", "香港特别行政区"],
  820000: ["CN-MO", "澳门", "澳门特别行政区"],
};

const codes = new Map(
  Object.entries(provinces).flatMap(([code, names]) =>
    [code, ...names].map((name) => [name.toLowerCase(), Number(code)]),
  ),
);

/** The provinces that a list names in any of these ways; nothing if it names anything else. */
export function provinceCodesOf(locations: unknown): readonly number[] | undefined {
  if (!Array.isArray(locations) || locations.length === 0) return undefined;
  const found = locations.map((location) =>
    codes.get(plainText(location).replaceAll(/\s/g, "").toLowerCase()),
  );
  return found.every((code) => code !== undefined) ? found : undefined;
}
