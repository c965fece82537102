import { fieldsOf, listOf, textOf } from "#/base/read-fields";
import { Badge } from "#/pages/kit/badge";

/** Tells whether the cloud can run a package: it has Linux machines without graphics cards. */
export function isLinuxRunnable(platforms: unknown): boolean {
  return listOf(platforms)
    .map(fieldsOf)
    .every(({ os, gpu }) => (!os || os === "linux") && !gpu);
}

/** On which machines a package runs, if not on all. */
export function PlatformTags({ platforms }: { readonly platforms: unknown }) {
  const tags = listOf(platforms).map(fieldsOf).flatMap(namesOf);
  return [...new Set(tags)].map((name) => (
    <Badge key={name} variant="secondary">
      {name}
    </Badge>
  ));
}

function namesOf({ os, cpu, gpu }: Readonly<Record<string, unknown>>): readonly string[] {
  const systems = { darwin: cpu === "arm64" ? "Apple Silicon" : "Apple Intel", win32: "Windows" };
  const system = Object.entries(systems).find(([name]) => name === textOf(os))?.[1];
  return [...(system ? [system] : []), ...(gpu === "nvidia" ? ["NVIDIA"] : [])];
}
