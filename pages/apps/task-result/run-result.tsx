import { memo, useState } from "react";
import { indentedJson } from "#/base/json";
import { Button } from "#/pages/kit/button";
import { InSteps } from "#/pages/kit/in-steps";
import { useTranslate } from "#/pages/kit/use-translate";
import { WhenSeen } from "#/pages/kit/when-seen";
import { OutcomePanel } from "./outcome-panel";
import { ResultData } from "./result-data";
import { ResultFile } from "./result-file";
import { linksIn } from "./result-links";

/** Each loads at once, and a block that has read a page of the web may name hundreds: more are there when one wants them. */
const mostFiles = 20;

interface RunResultProps {
  readonly data: unknown;
  readonly taskId?: string;
}

/** What a run has given: the files first, then all of it. That may be much, so it is drawn only when it has changed. */
export const RunResult = memo(function RunResult({ data, taskId }: RunResultProps) {
  const t = useTranslate();
  const [isWhole, setWhole] = useState(false);
  const links = linksIn(data, isWhole ? Infinity : mostFiles + 1);
  const hasMore = !isWhole && links.length > mostFiles;
  return (
    <>
      <InSteps
        items={hasMore ? links.slice(0, mostFiles) : links}
        lines={4}
        draw={(address, index) => (
          <WhenSeen key={address} isFarOff={index >= 2 * mostFiles} lines={4}>
            <ResultFile address={address} />
          </WhenSeen>
        )}
      />
      {hasMore && (
        <Button small onClick={() => setWhole(true)}>
          {t("showMore")}
        </Button>
      )}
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
