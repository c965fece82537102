/*
 * Picks the Chinese side out of the merged page texts; the build step runs this module and ships
 * its result as JSON.
 */
import { pageSource } from "../page-source";
import { textsIn } from "../text-source";

/**
 * Has to stay the default export and survive JSON.stringify, since compileTexts reads
 * module.default and turns it into a string.
 */
export default textsIn("zh-CN", pageSource);
