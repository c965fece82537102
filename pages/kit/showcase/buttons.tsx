import { ActionButton } from "../action-button";
import { Button } from "../button";
import { IconButton } from "../icon-button";
import { Specimen } from "./specimen";

async function work(failure?: Error): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, 1000));
  if (failure) throw failure;
}

export function Buttons() {
  return (
    <>
      <Specimen title="Buttons">
        <Button variant="primary">Primary</Button>
        <Button>Default</Button>
        <Button variant="quiet">Quiet</Button>
        <Button icon="i-hugeicons:copy-01">With an icon</Button>
        <Button variant="primary" danger>
          Danger
        </Button>
        <Button danger>Danger</Button>
        <Button variant="quiet" danger>
          Danger
        </Button>
        <Button small>Small</Button>
      </Specimen>
      <Specimen title="Buttons that work">
        <Button variant="primary" busy>
          Primary
        </Button>
        <Button busy>Default</Button>
        <Button variant="quiet" busy>
          Quiet
        </Button>
        <Button icon="i-hugeicons:copy-01" busy>
          With an icon
        </Button>
      </Specimen>
      <Specimen title="Buttons that say how it went">
        <ActionButton action={() => work()} done="Saved">
          Works
        </ActionButton>
        <ActionButton action={() => work(new Error("The flow is being edited elsewhere."))}>
          Fails
        </ActionButton>
      </Specimen>
      <Specimen title="Buttons that are disabled">
        <Button variant="primary" disabled>
          Primary
        </Button>
        <Button disabled>Default</Button>
        <Button variant="quiet" disabled>
          Quiet
        </Button>
        <Button icon="i-hugeicons:copy-01" disabled>
          With an icon
        </Button>
      </Specimen>
      <Specimen title="Icon buttons">
        <IconButton icon="i-hugeicons:refresh" label="Refresh" />
        <IconButton icon="i-hugeicons:refresh" label="Refresh" busy />
        <IconButton icon="i-hugeicons:refresh" label="Refresh" disabled />
        <IconButton icon="i-hugeicons:credit-card" label="Credits">
          With words
        </IconButton>
      </Specimen>
    </>
  );
}
