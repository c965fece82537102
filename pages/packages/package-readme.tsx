/*
 * Loads the text at an address and draws it as markdown, with that address as the base. `texts` is
 * shared by all readmes and turns a missing address, a missing text and an empty one into null.
 * The component can so tell undefined, still loading, from null, nothing to read.
 */
import { CachedLoader } from "#/base/cached-loader";
import { packageReadmeCache } from "#/pages/flow/workspace/registry/package-readme-cache";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useTranslate } from "#/pages/kit/use-translate";
import { PublishedText } from "#/pages/preview/load-on-click";
import { AuthorMarkdown } from "#/pages/preview/markdown/author-markdown";

const texts = new CachedLoader(
  async (url: string) => (url && (await packageReadmeCache.getPackageReadmeByUrl(url))) || null,
  // What couldn't be had may be there the next time.
  { freshMs: (_, text) => (text === null ? 0 : Infinity) },
);

/** What a package's author has written about it. */
export function PackageReadme({ url = "" }: { readonly url?: string | undefined }) {
  const t = useTranslate();
  const { value: text, retry } = useLoaded(texts, url);
  if (text === undefined) return <Skeleton lines={8} />;
  if (text === null) {
    // Without an address there is nothing to ask for again, so the button is left out.
    const action = url && <Button onClick={retry}>{t("retry")}</Button>;
    return <EmptyState title={t("packageDetail.noDescription")} action={action} />;
  }
  return (
    <PublishedText>
      <AuthorMarkdown content={text} base={url} />
    </PublishedText>
  );
}
