/*
 * Puts a name, the known facts and the file's buttons in one line, which is complete without the
 * facts.
 */
import { FileName } from "#/pages/kit/file-name";
import { useLoaded } from "#/pages/kit/use-loaded";
import { FileButtons } from "../files/file-buttons";
import { formatFileSize } from "../files/file-size";
import { mediaFacts } from "./media-facts";
import styles from "./media-line.module.css";

interface MediaLineProps {
  readonly address: string;
  readonly name: string;
}

/** What a film, a sound or a page is called, and what is known of it. */
export function MediaLine({ address, name }: MediaLineProps) {
  // While nothing is known the empty object leaves both undefined, so that name and buttons show
  // at once.
  const { size, tracks } = useLoaded(mediaFacts, address).value ?? {};
  // Missing parts drop out along with their dot. With neither there is an empty string, and no
  // element for it.
  const facts = [size && formatFileSize(size), tracks].filter(Boolean).join(" • ");
  return (
    <div className={styles.line}>
      <span className={styles.name}>
        <FileName name={name} />
      </span>
      {facts && (
        <span className={styles.facts} title={facts}>
          {facts}
        </span>
      )}
      <FileButtons address={address} name={name} />
    </div>
  );
}
