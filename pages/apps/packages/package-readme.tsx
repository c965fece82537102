/*
 * Loads a package's readme by its address and renders it as Markdown, with a skeleton before that
 * and a note if there is none. The loader belongs to the module, so it outlives the components
 * that use it.
 */
import { CachedLoader } from "#/base/cached-loader";
import { packageReadmeCache } from "#/pages/flow/workspace/registry/package-readme-cache";
import { EmptyState } from "#/pages/kit/empty-state";
import { Skeleton } from "#/pages/kit/skeleton";
import { useLoaded } from "#/pages/kit/use-loaded";
import { useTranslate } from "#/pages/kit/use-translate";
import { ChatMarkdown } from "#/pages/preview/markdown/chat-markdown";

const texts = new CachedLoader(async (url: string) => {
  // An empty address makes no request. It becomes null, as an empty text does, because undefined
  // means "still loading" below.
  return (url && (await packageReadmeCache.getPackageReadmeByUrl(url))) || null;
});

/** What a package's author has written about it. */
export function PackageReadme({ url = "" }: { readonly url?: string | undefined }) {
  const t = useTranslate();
  const { value: text } = useLoaded(texts, url);
  if (text === undefined) return <Skeleton lines={8} />;
  if (text === null) return <EmptyState title={t("packageDetail.noDescription")} />;
  return <ChatMarkdown content={text} base={url} />;
}
