/*
 * Shows what the kit uses to tell the user something: badges, notes, an empty state, and signs
 * that something is on its way. It holds no state, and its buttons have no handlers, so everything
 * here is only to be looked at.
 */
import { noop } from "#/base/noop";
import { Badge } from "../badge";
import { Button } from "../button";
import { EmptyState } from "../empty-state";
import { LostValuesNote } from "../lost-values-note";
import { Note } from "../note";
import { ProgressBar } from "../progress-bar";
import { Skeleton } from "../skeleton";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * The notes go through all four tones, and the first takes "info" by default. The tone changes
 * more than the look: "danger" gets the role "alert", which screen readers announce at once, while
 * the others are a "status". The note about lost values gets a handler that does nothing, so
 * closing it changes nothing here.
 */
export function Messages() {
  // The three bars are the cases of `ProgressBar`. With 40 percent it reports that value; without
  // a percentage it reports none and shows a passing bar; and the failed one still keeps its 70
  // percent, so that one sees how far it got.
  return (
    <>
      <Specimen title="Badges">
        <Badge>Default</Badge>
        <Badge variant="secondary">Secondary</Badge>
        <Badge variant="outline">Outline</Badge>
        <Badge variant="success">Success</Badge>
        <Badge variant="warning">Warning</Badge>
        <Badge variant="jobDoneHalf">Half done</Badge>
      </Specimen>
      <Specimen title="Notes">
        <div className={styles.list}>
          <Note>Your plan changes on the first of May.</Note>
          <Note tone="success" title="Reward claimed">
            One credit has been added to your account.
          </Note>
          <Note tone="warning">This plan is billed by the App Store.</Note>
          <Note tone="danger" action={<Button small>Retry</Button>}>
            The credits could not be loaded.
          </Note>
          <LostValuesNote
            lost={[{ place: ["Weather", "Title"], value: "Rain today", isReadable: true }]}
            onClose={noop}
          />
        </div>
      </Specimen>
      <Specimen title="Nothing there">
        <div className={styles.list}>
          <EmptyState
            icon="i-hugeicons:inbox"
            title="No secrets yet"
            action={<Button variant="primary">Add a secret</Button>}
          >
            Secrets let your agents use other services for you.
          </EmptyState>
        </div>
      </Specimen>
      <Specimen title="On the way">
        <div className={styles.list}>
          <Skeleton />
          <ProgressBar label="Known" percent={40} />
          <ProgressBar label="Unknown" />
          <ProgressBar label="Failed" percent={70} hasFailed />
        </div>
      </Specimen>
    </>
  );
}
