import { needed, numberOf, type Read, recordReader, textOf } from "#/base/read-fields";
import type { SkillPackageRecord } from "#/pages/client/records/skill";

/** One skill, as lists show it. */
interface BuiltInSkill {
  readonly name: string;
  readonly title: string;
  readonly description: string;
}

/** A package whose skills fit what was searched for. */
export type SkillPackageHit = Read<typeof readSkillPackageHit>;
export const readSkillPackageHit = recordReader({
  packageName: needed(textOf),
  packageVersion: textOf,
  title: textOf,
  description: textOf,
  /** When the skills apply. */
  when: textOf,
  score: numberOf,
});

/** A package of skills: one that the user has, or one that a search has found. */
export interface SkillPackageItem extends Partial<Omit<SkillPackageHit, "packageVersion">> {
  readonly packageName: string;
  readonly version: string;
  /** At least one of its skills is on. */
  readonly enabled: boolean;
  readonly enabledSkillNames?: readonly string[];
  /** The user has the package. */
  readonly managed: boolean;
  readonly builtIn?: boolean;
  readonly createdAt?: number;
  readonly updatedAt?: number;
  readonly matchedSkills?: readonly BuiltInSkill[];
}

/** The skills that come with the program. */
const BUILT_IN_SKILLS: readonly BuiltInSkill[] = [
  {
    name: "image-generation",
    title: "GPT Image 2",
    description: "Generates or edits images from text prompts, reference images or editing instructions.",
  },
  {
    name: "ecommerce-main-images",
    title: "Ecommerce Main Images",
    description: "Makes clean main images of a product for shop listings.",
  },
  {
    name: "ecommerce-background-replace-images",
    title: "Ecommerce Background Replacement",
    description: "Puts a product in front of another background and keeps the product as it is.",
  },
  {
    name: "ecommerce-scene-images",
    title: "Ecommerce Scene Images",
    description: "Shows a product in a scene of everyday life that suits it.",
  },
  {
    name: "ecommerce-marketing-poster-images",
    title: "Ecommerce Marketing Posters",
    description: "Makes posters that advertise a product or a campaign.",
  },
  {
    name: "ecommerce-selling-point-images",
    title: "Ecommerce Selling Point Images",
    description: "Makes images that each explain one selling point of a product.",
  },
  {
    name: "ecommerce-detail-images",
    title: "Ecommerce Detail Images",
    description: "Makes close-ups of a product's materials, parts and workmanship.",
  },
  {
    name: "ecommerce-size-images",
    title: "Ecommerce Size Images",
    description: "Makes images that show a product's measurements and proportions.",
  },
  {
    name: "ecommerce-use-case-images",
    title: "Ecommerce Use Case Images",
    description: "Shows how and where people use a product.",
  },
  {
    name: "ecommerce-ai-model-images",
    title: "Ecommerce AI Model Images",
    description: "Shows a product worn or held by a generated model.",
  },
  {
    name: "ecommerce-model-replace-images",
    title: "Ecommerce Model Replacement",
    description: "Replaces the model in a picture and keeps the product and the pose.",
  },
  {
    name: "ecommerce-pose-variant-images",
    title: "Ecommerce Pose Variants",
    description: "Shows the same model and product in further poses.",
  },
  {
    name: "ecommerce-product-replace-images",
    title: "Ecommerce Product Replacement",
    description: "Replaces the product in a picture and keeps everything around it.",
  },
];

export const builtInSkillsPackage: SkillPackageItem = {
  packageName: "zavik-builtin-image-skills",
  version: "1.0.0",
  enabled: true,
  enabledSkillNames: BUILT_IN_SKILLS.map(({ name }) => name),
  managed: true,
  builtIn: true,
  title: "Built-in Skills",
  description: "The image generation and ecommerce product visual skills that come with Zavik.",
  matchedSkills: BUILT_IN_SKILLS,
};

/** A package of the user's, with what a search has told of it. */
export function toManagedItem(record: SkillPackageRecord, former?: SkillPackageItem): SkillPackageItem {
  const { packageName, version, enabledSkills, createdAt, updatedAt } = record;
  return {
    packageName,
    version,
    enabled: enabledSkills.length > 0,
    enabledSkillNames: enabledSkills,
    managed: true,
    createdAt,
    updatedAt,
    title: former?.title,
    description: former?.description,
    when: former?.when,
    score: former?.score,
  };
}

/** What a search has found: the user's own package with what the search tells of it, or one that the user lacks. */
export function toFoundItem(hit: SkillPackageHit, own: SkillPackageItem | undefined): SkillPackageItem {
  const { packageName, packageVersion: version = "-", title, description, when, score } = hit;
  const item = own ?? { packageName, version, enabled: false, managed: false };
  return { ...item, title, description, when, score };
}
