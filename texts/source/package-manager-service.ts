/*
 * Words the export and publishing of a package in English and Chinese, above all the reasons a
 * name or version is refused.
 */
import type { TextSource } from "../text-source";

/**
 * The Validate texts are about form, the Conflict texts about something already taken. By their
 * wording "1.2.3" is a version and "1.2" is not; "my-tool_2" is a name, but "My-tool" and "-tool"
 * are not, as the first character must be a lowercase letter or digit.
 */
export default {
  "packageManagerService.saveAsMissing": { en: "Select a folder to export to", zh: "请选择导出文件夹" },
  "packageManagerService.publishModalTips": {
    en: "Check the name and version before you publish.",
    zh: "发布前请确认名称和版本。",
  },
  "packageManagerService.packageVersionValidate": {
    en: "Package Version does not match the format x.y.z",
    zh: "版本号不符合 x.y.z 格式",
  },
  "packageManagerService.packageNameValidate": {
    en: "Package name must start with a lowercase letter or digit and can include only lowercase letters, digits, dots, underscores, or hyphens, up to 215 characters",
    zh: "包名必须以小写字母或数字开头，只能包含小写字母、数字、点、下划线或连字符，且最多 215 个字符",
  },
  "packageManagerService.packageNameConflict": {
    en: "The name {{name}} is already taken",
    zh: "名称 {{name}} 已被占用",
  },
  "packageManagerService.packageVersionConflict": {
    en: "Version {{version}} already exists",
    zh: "版本 {{version}} 已存在",
  },
  "packageManagerService.packageVersionRequired": { en: "Enter a version", zh: "请输入版本号" },
} as const satisfies TextSource;
