import { useSearchParams } from "react-router";
import { parsePackageId } from "#/pages/flow/model/identifiers";
import type { BlockInfo } from "#/pages/flow/model/package/shared-block";
import { useAction } from "#/pages/kit/use-action";
import { useTranslate } from "#/pages/kit/use-translate";
import { PackagePicker } from "#/pages/packages/package-picker";
import type { PackageChoice } from "#/pages/packages/picked-package";
import { appletOfBlock } from "./applet-data";
import type { AppletService } from "./applet-service";

interface BlockPickerProps {
  readonly service: AppletService;
  readonly isOpen: boolean;
  readonly onClose: () => void;
}

/** Lets the user choose the block of a new applet. A link to the page can open it on a package or a block. */
export function BlockPicker({ service, isOpen, onClose }: BlockPickerProps) {
  const t = useTranslate();
  const { run } = useAction();
  const [query, setQuery] = useSearchParams();
  const initial = choiceOf(query);
  if (!isOpen && !initial) return null;

  function close(): void {
    onClose();
    if (initial) setQuery(withoutChoice, { replace: true });
  }

  async function pick(block: BlockInfo): Promise<void> {
    if (await run(() => service.add(appletOfBlock(block)))) close();
  }
  return (
    <PackagePicker
      title={t("applets.selectBlock")}
      {...(initial && { initial })}
      onPickBlock={(block) => void pick(block)}
      onClose={close}
    />
  );
}

function choiceOf(query: URLSearchParams): PackageChoice | undefined {
  const packageId = query.get("packageId");
  if (!packageId) return undefined;
  // The link may be older than the version that is offered by now.
  const { packageName } = parsePackageId(packageId);
  const blockName = query.get("blockName");
  return { packageName, ...(blockName && { blockName }) };
}

function withoutChoice(query: URLSearchParams): URLSearchParams {
  const rest = new URLSearchParams(query);
  rest.delete("packageId");
  rest.delete("blockName");
  return rest;
}
