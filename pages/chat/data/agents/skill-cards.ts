/*
 * Flattens the built-in packages into one card per matched skill, and derives from the load state
 * and those cards which of four states the catalogue shows.
 */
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
}

export function builtInSkillCards(packages: readonly SkillPackageItem[]): SkillCard[] {
  return packages
    .filter(({ builtIn }) => builtIn)
    .flatMap(({ packageName, matchedSkills = [] }) =>
      matchedSkills.map(({ name, title, description }) => ({
        key: `${packageName}:${name}`,
        name,
        displayName: name === "image-generation" ? "image-generator" : name,
        title,
        description,
      })),
    );
}

/** What the catalogue shows. */
export function skillCardsState(
  { kind }: SkillPackagesState,
  cards: readonly SkillCard[],
): "loading" | "error" | "empty" | "ready" {
  // A failure wins even over cards that are there.
  if (kind === "failed") return "error";
  // Cards count before the load state, so they stay visible while the packages are loading.
  if (cards.length > 0) return "ready";
  // Without cards, "idle" counts as loading too: nothing has been listed yet.
  return kind === "ready" ? "empty" : "loading";
}
