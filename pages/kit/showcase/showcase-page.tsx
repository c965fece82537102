import { Button, Checkbox, Input, Progress, Select, Slider } from "antd";
import { Fragment, type ReactNode, useState } from "react";
import { formatIconSpec } from "#/pages/client/icon-spec";
import { guestUser } from "#/pages/client/user-profile";
import { Badge } from "../badge";
import { Choice } from "../choice";
import { EmptyState } from "../empty-state";
import { IconButton } from "../icon-button";
import { DesignerIcon } from "../icons/designer-icon";
import { IconPickerPopover } from "../icons/icon-picker-popover";
import { ListRow } from "../list-row";
import { Menu, MenuContent, MenuItem, MenuSeparator, MenuTrigger } from "../menu";
import { Note } from "../note";
import { Popover, PopoverContent, PopoverTrigger } from "../popover";
import { ResizeHandle } from "../resize-handle";
import { Skeleton } from "../skeleton";
import { Switch } from "../switch";
import { OverlayScrollbar } from "../theme/overlay-scrollbar";
import { toast } from "../toast";
import { ChatTopBar } from "../top-bar";
import { UserAvatar } from "../user-avatar";
import styles from "./showcase-page.module.css";

/** Every widget of the kit in every state, for who builds pages. Only development builds have it. */
export function ShowcasePage() {
  return (
    <div className={styles.page}>
      <ChatTopBar title="Showcase" />
      <OverlayScrollbar className={styles.scroller}>
        <main className={styles.specimens}>
          <Colours />
          <Specimen title="Buttons">
            <Button type="primary">Primary</Button>
            <Button>Default</Button>
            <Button type="text">Text</Button>
            <Button type="link">Link</Button>
            <Button danger>Danger</Button>
            <Button type="primary" danger>
              Danger
            </Button>
            <Button icon={<i className="i-hugeicons:copy-01" />}>With an icon</Button>
          </Specimen>
          <Specimen title="Buttons that wait">
            <Button type="primary" loading>
              Primary
            </Button>
            <Button loading>Default</Button>
            <Button type="primary" disabled>
              Primary
            </Button>
            <Button disabled>Default</Button>
            <Button size="small">Small</Button>
            <Button size="large">Large</Button>
          </Specimen>
          <Specimen title="Icon buttons">
            <IconButton icon="i-hugeicons:refresh" label="Refresh" />
            <IconButton icon="i-hugeicons:refresh" label="Refresh" busy />
            <IconButton icon="i-hugeicons:refresh" label="Refresh" disabled />
            <IconButton icon="i-hugeicons:credit-card" label="Credits">
              With words
            </IconButton>
          </Specimen>
          <Specimen title="Icons that users choose">
            <Icons />
          </Specimen>
          <Specimen title="Choices">
            <Switches />
            <Checkbox defaultChecked>Checked</Checkbox>
            <Checkbox>Open</Checkbox>
            <Checkbox disabled>Disabled</Checkbox>
          </Specimen>
          <Specimen title="Fields">
            <Input className={styles.field} placeholder="A placeholder" />
            <Input className={styles.field} defaultValue="An entry" />
            <Input className={styles.field} defaultValue="A wrong entry" status="error" />
            <Input className={styles.field} defaultValue="Disabled" disabled />
            <Select
              className={styles.field}
              defaultValue="one"
              options={[
                { value: "one", label: "The first" },
                { value: "two", label: "The second" },
              ]}
            />
            <Slider className={styles.field} defaultValue={40} />
          </Specimen>
          <Specimen title="Badges">
            <Badge>Default</Badge>
            <Badge variant="secondary">Secondary</Badge>
            <Badge variant="outline">Outline</Badge>
            <Badge variant="success">Success</Badge>
            <Badge variant="warning">Warning</Badge>
            <Badge variant="jobDoneHalf">Half done</Badge>
          </Specimen>
          <Avatars />
          <Specimen title="Popups">
            <Popups />
          </Specimen>
          <Specimen title="Rows">
            <div className={styles.list}>
              <ListRow icon="i-hugeicons:edit-02">New chat</ListRow>
              <ListRow icon="i-hugeicons:puzzle" current>
                The current page
              </ListRow>
              <ListRow actions={<IconButton icon="i-hugeicons:more-horizontal" label="More" />}>
                A conversation about a title that is too long for its row
              </ListRow>
            </div>
          </Specimen>
          <Specimen title="Notes">
            <div className={styles.list}>
              <Note>Your plan changes on the first of May.</Note>
              <Note tone="success" title="Reward claimed">
                One credit has been added to your account.
              </Note>
              <Note tone="warning">This plan is billed by the App Store.</Note>
              <Note tone="danger" action={<Button size="small">Retry</Button>}>
                The credits could not be loaded.
              </Note>
            </div>
          </Specimen>
          <Specimen title="Nothing there">
            <div className={styles.list}>
              <EmptyState
                icon="i-hugeicons:inbox"
                title="No secrets yet"
                action={<Button type="primary">Add a secret</Button>}
              >
                Secrets let your agents use other services for you.
              </EmptyState>
            </div>
          </Specimen>
          <Specimen title="On the way">
            <div className={styles.list}>
              <Skeleton />
              <Progress percent={40} size="small" />
            </div>
          </Specimen>
          <Specimen title="A divider">
            <Divided />
          </Specimen>
        </main>
      </OverlayScrollbar>
    </div>
  );
}

function Specimen({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <section>
      <h2 className={styles.title}>{title}</h2>
      <div className={styles.states}>{children}</div>
    </section>
  );
}

const colours = [
  ["window", "1", "2", "3", "4", "5", "6", "7"].map((name) => `--fill-${name}`),
  ["--text-1", "--text-2", "--text-3", "--text-4"],
  ["--brand-highlight", "--brand-strong", "--brand-text", "--success", "--warning", "--danger"],
];

function Colours() {
  return (
    <Specimen title="Colours">
      {colours.map((row) => (
        <div key={row[0]} className={styles.colours}>
          {row.map((name) => (
            <div key={name} className={styles.colour}>
              <div style={{ background: `var(${name})` }} />
              {name.slice(2)}
            </div>
          ))}
        </div>
      ))}
    </Specimen>
  );
}

const icons = [":carbon:add:", ":carbon:add:#E37933:", ":logos:python:", ":mdi:home:", "🙂", ":carbon:none:"];

function Icons() {
  const [chosen, setChosen] = useState(":zavik:value:");
  const missing = <i className="i-hugeicons:image-not-found-01" />;
  return (
    <>
      {icons.map((icon) => (
        <DesignerIcon key={icon} className={styles.icon} src={icon} fallback={missing} />
      ))}
      <IconPickerPopover
        upload
        onChange={(icon) => setChosen(formatIconSpec(icon))}
        onUpload={(picture) => setChosen(URL.createObjectURL(picture))}
      >
        <Button type="default" icon={<DesignerIcon src={chosen} />}>
          Choose
        </Button>
      </IconPickerPopover>
    </>
  );
}

function Switches() {
  const [size, setSize] = useState<"small" | "large">("small");
  return (
    <>
      <Switch aria-label="On" defaultChecked />
      <Switch aria-label="Off" />
      <Switch aria-label="Disabled" disabled />
      <Choice
        label="Size"
        value={size}
        options={[
          { value: "small", label: "Small" },
          { value: "large", label: "Large", icon: "i-hugeicons:sun-03" },
        ]}
        onChange={setSize}
      />
    </>
  );
}

const users = [
  { ...guestUser, nickname: "Alex Morgan" },
  { ...guestUser, nickname: "林晓" },
  { ...guestUser, nickname: "", username: "" },
];

function Avatars() {
  return (
    <Specimen title="Avatars">
      {users.map((user) => (
        <Fragment key={user.nickname}>
          <UserAvatar user={user} />
          <UserAvatar user={user} size={40} dot />
        </Fragment>
      ))}
    </Specimen>
  );
}

function Popups() {
  // A trigger hands its button the type "button", which means another look to the control kit.
  const button = <Button type="default" />;
  return (
    <>
      <Menu>
        <MenuTrigger render={button}>Menu</MenuTrigger>
        <MenuContent>
          <MenuItem>
            <i className="i-hugeicons:copy-01" />
            Copy
          </MenuItem>
          <MenuItem disabled>
            <i className="i-hugeicons:settings-02" />
            Disabled
          </MenuItem>
          <MenuSeparator />
          <MenuItem danger>
            <i className="i-hugeicons:delete-02" />
            Delete
          </MenuItem>
        </MenuContent>
      </Menu>
      <Popover>
        <PopoverTrigger render={button}>Popover</PopoverTrigger>
        <PopoverContent>Whatever belongs to the button.</PopoverContent>
      </Popover>
      <Button onClick={() => toast.success("Copied")}>Success</Button>
      <Button onClick={() => toast.error("Failed to copy to clipboard")}>Failure</Button>
    </>
  );
}

function Divided() {
  const [width, setWidth] = useState(160);
  return (
    <div className={styles.divided}>
      <div style={{ width }}>{width} px</div>
      <ResizeHandle label="Divider" offset={width} onChange={setWidth} />
    </div>
  );
}
