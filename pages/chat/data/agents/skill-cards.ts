import type { SkillPackageItem } from "./skill-package";
import type { SkillPackagesState } from "./skill-package-store";

/** One built-in skill in the catalogue. */
export interface SkillCard {
  readonly key: string;
  readonly name: string;
  /** Names the card's texts and its picture. */
  readonly displayName: string;
  readonly title: string;
  readonly description: string;
  readonly packageName: string;
  readonly category: "commerce" | "workflow" | "image" | "other";
}

export function builtInSkillCards(packages: readonly SkillPackageItem[]): SkillCard[] {
  return packages
    .filter(({ builtIn }) => builtIn)
    .flatMap(({ packageName, matchedSkills = [] }) =>
      matchedSkills.map(({ name, title, description }) => ({
        key: `${packageName}:${name}`,
        name,
        displayName: name === "image-generation" ? "image-generator" : name,
        title: title.trim() || name,
        description,
        packageName,
        category: categoryOf(name),
      })),
    );
}

function categoryOf(name: string): SkillCard["category"] {
  if (name.startsWith("ecommerce-")) return "commerce";
  if (/workflow|agent/.test(name)) return "workflow";
  return /^(image-generation|image-generator|gpt-image-2)$/.test(name) ? "image" : "other";
}

/** What the catalogue shows. */
export function skillCardsState(
  { kind }: SkillPackagesState,
  cards: readonly SkillCard[],
): "loading" | "error" | "empty" | "ready" {
  if (kind === "failed") return "error";
  if (cards.length > 0) return "ready";
  return kind === "ready" ? "empty" : "loading";
}
