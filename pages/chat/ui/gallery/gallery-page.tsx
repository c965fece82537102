/*
 * Loads the prompt feed, derives the gallery items for the current language and lays them out as
 * cards. Choosing a card turns its item into a suggestion and begins a message with it.
 * Placeholders, an empty state or a failure with a retry button stand in while there are no cards
 * to show.
 */
import { useMemo } from "react";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { LoadFailure } from "#/pages/kit/load-failure";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useLanguage, useTranslate } from "#/pages/kit/use-translate";
import { galleryItems, promptExampleToSuggestion, promptFeed } from "../../data/prompt-gallery";
import { CardPage } from "../cards/card-page";
import { useBeginMessage } from "../use-begin-message";
import { GalleryCard } from "./gallery-card";

const placeholders = 9;

/** Pictures with the prompts that made them. One begins with the prompt that one likes. */
export function PageWebChatGallery() {
  const t = useTranslate();
  const language = useLanguage();
  const beginMessage = useBeginMessage();
  const { value: entries, error, retry } = useLoaded(promptFeed, "latest");
  // Stays undefined until entries have arrived. A change of language derives the items anew from
  // the entries at hand.
  const items = useMemo(() => entries && galleryItems(entries, language), [entries, language]);
  // Loading means neither items nor an error. If an error comes while items are there, the cards
  // stay and no failure is shown.
  const isLoading = !items && error === undefined;
  return (
    <CardPage
      label={t(isLoading ? "chat.sider.gallery-loading" : "chat.sider.gallery")}
      placeholders={isLoading ? placeholders : 0}
      status={
        items?.length === 0 ? (
          <EmptyState
            icon="i-hugeicons:image-02"
            title={t("chat.sider.gallery-empty")}
            action={
              <Button icon="i-hugeicons:refresh" onClick={retry}>
                {t("retry")}
              </Button>
            }
          />
        ) : (
          error !== undefined && !items && <LoadFailure error={error} onRetry={retry} />
        )
      }
    >
      {items?.map((item, index) => (
        <GalleryCard key={index} item={item} onChoose={() => beginMessage(promptExampleToSuggestion(item))} />
      ))}
    </CardPage>
  );
}
