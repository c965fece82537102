/*
 * Shows the kit's buttons in their states: plain, pointed at, pressed and focused through `Looks`,
 * then busy, then disabled. `ButtonKinds` draws the same set for each of these and passes its own
 * props on to every button in it. The two action buttons run `work`, one to its end and one into
 * an error, so that both outcomes can be tried.
 */
import { ActionButton } from "../action-button";
import { Button } from "../button";
import { IconButton } from "../icon-button";
import { Looks } from "./looks";
import { Specimen } from "./specimen";

export function Buttons() {
  return (
    <>
      <Specimen title="Buttons">
        <Looks>
          <ButtonKinds />
        </Looks>
      </Specimen>
      <Specimen title="Busy">
        <ButtonKinds busy />
      </Specimen>
      <Specimen title="Disabled">
        <ButtonKinds disabled />
      </Specimen>
      <Specimen title="Other sizes, and buttons that say how it went">
        <Button small>Small</Button>
        <IconButton icon="i-hugeicons:credit-card" label="With words">
          With words
        </IconButton>
        <ActionButton action={() => work()} done="Saved">
          Works
        </ActionButton>
        <ActionButton action={() => work(new Error("The flow is being edited elsewhere."))}>
          Fails
        </ActionButton>
      </Specimen>
    </>
  );
}

/**
 * Without props `state` is empty, and the buttons keep their defaults. It is spread last, so a
 * prop added to it would win over one of the same name on a button.
 */
function ButtonKinds(state: { readonly busy?: boolean; readonly disabled?: boolean }) {
  return (
    <>
      <Button variant="primary" {...state}>
        Primary
      </Button>
      <Button {...state}>Default</Button>
      <Button variant="quiet" {...state}>
        Quiet
      </Button>
      <Button icon="i-hugeicons:copy-01" {...state}>
        With an icon
      </Button>
      <Button variant="primary" danger {...state}>
        Danger
      </Button>
      <Button danger {...state}>
        Danger
      </Button>
      <IconButton icon="i-hugeicons:refresh" label="Refresh" {...state} />
    </>
  );
}

/**
 * Waits for a second, so that the button can be seen at work, and then resolves, or rejects with
 * the error it was given.
 */
async function work(failure?: Error): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, 1000));
  if (failure) throw failure;
}
