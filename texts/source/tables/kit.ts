import type { TextSource } from "../../text-source";

/** The words of the control kit itself. */
export default {
  nothingFound: { en: "No matching items", zh: "没有匹配项" },
  searchForOthers: { en: "Search to find the others", zh: "搜索可找到其余选项" },
  numberField: { en: "Number field", zh: "数字输入框" },
  increase: { en: "Increase", zh: "增加" },
  decrease: { en: "Decrease", zh: "减少" },
  chooseDate: { en: "Choose a date", zh: "选择日期" },
  chooseTime: { en: "Choose a time", zh: "选择时间" },
  hours: { en: "Hours", zh: "时" },
  minutes: { en: "Minutes", zh: "分" },
  seconds: { en: "Seconds", zh: "秒" },
  now: { en: "Now", zh: "现在" },
  today: { en: "Today", zh: "今天" },
  previousYear: { en: "Previous year", zh: "上一年" },
  previousMonth: { en: "Previous month", zh: "上个月" },
  nextMonth: { en: "Next month", zh: "下个月" },
  nextYear: { en: "Next year", zh: "下一年" },
  chooseColour: { en: "Choose a color", zh: "选择颜色" },
  pickFromScreen: { en: "Pick from the screen", zh: "从屏幕取色" },
  colourCode: { en: "Color code", zh: "颜色代码" },
} as const satisfies TextSource;
