import { createRoutes } from "./http/routes";
import type { CloudService } from "./service";

/** The provinces of China: code, name, the middle in degrees, and half the width to draw. */
const provinces: readonly (readonly [
  code: number,
  name: string,
  east: number,
  north: number,
  size: number,
])[] = [
  [110000, "北京市", 116.4, 40.2, 0.6],
  [120000, "天津市", 117.5, 39.3, 0.5],
  [130000, "河北省", 115.2, 38.2, 1.1],
  [140000, "山西省", 112.4, 37.6, 1.3],
  [150000, "内蒙古自治区", 111.8, 42.8, 3.2],
  [210000, "辽宁省", 122.8, 41.3, 1.4],
  [220000, "吉林省", 126.2, 43.7, 1.5],
  [230000, "黑龙江省", 128, 47.5, 2.6],
  [310000, "上海市", 121.5, 31.2, 0.5],
  [320000, "江苏省", 119.7, 33, 1.2],
  [330000, "浙江省", 120.1, 29.2, 1.2],
  [340000, "安徽省", 117.2, 31.8, 1.2],
  [350000, "福建省", 118, 26.1, 1.3],
  [360000, "江西省", 115.6, 27.7, 1.2],
  [370000, "山东省", 118.2, 36.3, 1.5],
  [410000, "河南省", 113.7, 34, 1.5],
  [420000, "湖北省", 112.5, 31, 1.5],
  [430000, "湖南省", 111.7, 27.7, 1.5],
  [440000, "广东省", 113.3, 23.8, 1.4],
  [450000, "广西壮族自治区", 108.8, 23.8, 1.7],
  [460000, "海南省", 109.8, 19.2, 0.8],
  [500000, "重庆市", 107.8, 30, 1],
  [510000, "四川省", 102.7, 30.6, 2.5],
  [520000, "贵州省", 106.9, 26.8, 1.4],
  [530000, "云南省", 101.5, 25, 2.2],
  [540000, "西藏自治区", 88.4, 31.5, 4.4],
  [610000, "陕西省", 109, 35.4, 1.3],
  [620000, "甘肃省", 103, 36.5, 1.4],
  [630000, "青海省", 96, 35.7, 3],
  [640000, "宁夏回族自治区", 106.2, 37.5, 0.8],
  [650000, "新疆维吾尔自治区", 85.2, 41.5, 5.5],
  [710000, "台湾省", 121, 23.7, 0.7],
  [810000, "香港特别行政区", 114.2, 22.2, 0.2],
  [820000, "澳门特别行政区", 113.5, 22, 0.15],
];

/** Answers the provinces as hexagons in their places: enough to see figures on a map, without the borders themselves. */
export function createMapDataService(): CloudService {
  const features = provinces.map(([adcode, name, east, north, size]) => {
    const corners = [0, 1, 2, 3, 4, 5, 0].map((corner) => {
      const angle = (corner * Math.PI) / 3;
      // A degree of longitude is shorter than one of latitude.
      return [east + size * Math.cos(angle), north + size * Math.sin(angle) * 0.8];
    });
    return {
      type: "Feature",
      properties: { adcode, name },
      geometry: { type: "Polygon", coordinates: [corners] },
    };
  });
  return createRoutes("map-data", {
    "GET /areas_v3/bound/100000_full.json": () => ({ json: { type: "FeatureCollection", features } }),
  });
}
