import { useEffect, useState } from "react";
import {
  type RegistryPackageInfo,
  registryPackageInfoCache,
} from "#/pages/flow/workspace/registry/package-info-cache";
import { useLanguage } from "#/pages/kit/use-translate";

/** What the registry tells of a package in the language of the page; nothing of one that it doesn't know. */
export function usePackageInfo(
  packageName: string,
  version = "latest",
): {
  readonly info: RegistryPackageInfo | undefined;
  readonly isLoading: boolean;
} {
  const language = useLanguage();
  const key = `${language} ${packageName} ${version}`;
  const [answer, setAnswer] = useState<{ readonly key: string; readonly info?: RegistryPackageInfo }>();
  useEffect(() => {
    let isWanted = true;
    const take = (info?: RegistryPackageInfo) => {
      if (isWanted) setAnswer({ key, info });
    };
    registryPackageInfoCache.getPackageInfo(packageName, version, language).then(take, () => take());
    return () => {
      isWanted = false;
    };
  }, [key, packageName, version, language]);
  const isLoading = answer?.key !== key;
  return { info: isLoading ? undefined : answer.info, isLoading };
}
