import { memo } from "react";
import { indentedJson } from "#/base/json";
import { useTranslate } from "#/pages/kit/use-translate";
import { OutcomePanel } from "./outcome-panel";
import { ResultData } from "./result-data";
import { ResultFile } from "./result-file";
import { linksIn } from "./result-links";

/** Each loads at once. A block that has read a page of the web may name hundreds, all of which are in the data, too. */
const mostFiles = 20;

interface RunResultProps {
  readonly data: unknown;
  readonly taskId?: string;
}

/** What a run has given: the files first, then all of it. That may be much, so it is drawn only when it has changed. */
export const RunResult = memo(function RunResult({ data, taskId }: RunResultProps) {
  const t = useTranslate();
  const links = linksIn(data, mostFiles + 1);
  return (
    <>
      {links.slice(0, mostFiles).map((address) => (
        <ResultFile key={address} address={address} />
      ))}
      <OutcomePanel
        taskId={taskId}
        title={t("try.response-data")}
        read={() => indentedJson(data ?? null)}
        isOpen={links.length === 0 || links.length > mostFiles}
      >
        <ResultData data={data} />
      </OutcomePanel>
    </>
  );
});
