/*
 * Shows one built-in skill as a card with two separate controls. A click on the card selects the
 * skill for the next turn of the current conversation and begins a message that names it before
 * the words already in the draft. The switch changes whether the skill is enabled, and is absent
 * for a skill that is always on.
 */
import { shownLine } from "#/base/foreign-text/shown-line";
import { Switch } from "#/pages/kit/fields/switch";
import { WithTooltip } from "#/pages/kit/tooltip";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { isAlwaysOnSkill, isSkillEnabled } from "../../data/agents/built-in-skills-choice";
import type { SkillCard as Skill } from "../../data/agents/skill-cards";
import { chatStoreOf } from "../../data/chat-store-of";
import { PictureCard } from "../cards/picture-card";
import { senderDrafts } from "../sender/sender-drafts";
import { useBeginMessage } from "../use-begin-message";
import { beginWithSkill } from "./begin-with-skill";
import { SkillPicture } from "./skill-picture";

/** A click begins a message that uses this skill alone; the switch is for all others. */
export function SkillCard({ card }: { readonly card: Skill }) {
  const t = useTranslate();
  const { builtInSkills, conversationStore } = chatStoreOf(useWebStore());
  const config = useValue(builtInSkills.$.config$);
  const beginMessage = useBeginMessage();
  const { name, displayName } = card;
  // Looks up a part such as title under the display name; when there is none, the card's own title
  // or description is used.
  const textOf = (part: string) => t.find("chatWeb.builtInSkills.skills", `${displayName}.${part}`);
  // Also goes into the message, so the text names the skill as the card does. The selection and
  // the switch go by name instead.
  const title = textOf("title") ?? card.title;
  const isEnabled = isSkillEnabled(config, name);

  function use(): void {
    // Read once at the click, without following it. The selection and the draft have to use the
    // same id, or the skill would be chosen for another conversation than the one whose words are
    // taken over.
    const conversationId = conversationStore.$.current$.peek();
    builtInSkills.selectForNextTurn(name, conversationId);
    const { text: written } = senderDrafts.load(conversationId);
    beginMessage({ text: beginWithSkill(title, written, t) });
  }

  return (
    <PictureCard
      picture={<SkillPicture displayName={displayName} />}
      title={title}
      onClick={use}
      control={
        !isAlwaysOnSkill(name) && (
          <WithTooltip label={t(`chatWeb.builtInSkills.${isEnabled ? "enabled" : "disabled"}`)}>
            <Switch
              aria-label={t("chatWeb.builtInSkills.toggleAriaLabel", { name: title })}
              checked={isEnabled}
              onCheckedChange={(enabled) => builtInSkills.toggle(name, enabled)}
            />
          </WithTooltip>
        )
      }
    >
      {textOf("description") ?? shownLine(card.description)}
    </PictureCard>
  );
}
