import { useEffect, useState } from "react";
import {
  type RegistryPackageInfo,
  registryPackageInfoCache,
} from "#/pages/flow/workspace/registry/package-info-cache";
import { useLanguage } from "#/pages/kit/use-translate";

interface Answer {
  readonly info?: RegistryPackageInfo | undefined;
  /** Why the registry could not be asked. */
  readonly failure?: unknown;
}

/** What the registry tells of a package in the language of the page; nothing of one that it doesn't know. */
export function usePackageInfo(
  packageName: string,
  version = "latest",
): Answer & { readonly isLoading: boolean } {
  const language = useLanguage();
  const key = `${language} ${packageName} ${version}`;
  const [answer, setAnswer] = useState<Answer & { readonly key: string }>();
  useEffect(() => {
    let isWanted = true;
    const take = (next: Answer) => {
      if (isWanted) setAnswer({ key, ...next });
    };
    registryPackageInfoCache.getPackageInfo(packageName, version, language).then(
      (info) => take({ info }),
      (failure: unknown) => take({ failure }),
    );
    return () => {
      isWanted = false;
    };
  }, [key, packageName, version, language]);
  return answer?.key === key ? { ...answer, isLoading: false } : { isLoading: true };
}
