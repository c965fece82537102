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

interface PackageInfoState extends Answer {
  readonly isLoading: boolean;
  readonly retry: () => void;
}

/** What the registry tells of a package in the language of the page; nothing of one that it doesn't know. */
export function usePackageInfo(packageName: string, version = "latest"): PackageInfoState {
  const language = useLanguage();
  const [tries, setTries] = useState(1);
  const key = `${language} ${packageName} ${version} ${tries}`;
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
  const retry = () => setTries(tries + 1);
  return answer?.key === key ? { ...answer, isLoading: false, retry } : { isLoading: true, retry };
}
