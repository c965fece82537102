/*
 * Puts the list of agents beside the details of one, and offers ways to add more. The address
 * decides which agent is shown, so choosing, going back and deleting are all navigation, and no
 * selection is kept here. The agents come from the store, which is asked to load when the page
 * mounts. With no agents at all the page has a layout of its own, in which the ways to add one
 * stand in the middle.
 */
import { useEffect } from "react";
import { useNavigate, useParams } from "react-router";
import { noop } from "#/base/noop";
import { agentPath } from "#/pages/client/routes";
import { Button } from "#/pages/kit/button";
import { EmptyState } from "#/pages/kit/empty-state";
import { ListAndDetail, NoList } from "#/pages/kit/list-and-detail";
import { ListStatus } from "#/pages/kit/long-list/list-status";
import { Menu, MenuContent, MenuItem, MenuTrigger } from "#/pages/kit/menu";
import { useTranslate } from "#/pages/kit/use-translate";
import { useValue } from "#/pages/kit/use-value";
import { useWebStore } from "#/pages/session/web-store-provider";
import { chatStoreOf } from "../../data/chat-store-of";
import { type AddingAgents, useAddingAgents } from "./add-agent";
import { AgentDetail } from "./agent-detail";
import { AgentList } from "./agent-list";
import styles from "./agents-page.module.css";

/** The user's agents, and the one that the address names. */
export function AgentsPage() {
  const t = useTranslate();
  const navigate = useNavigate();
  const { agentId } = useParams();
  const chatStore = chatStoreOf(useWebStore());
  const { chatAgentsStore: store } = chatStore;
  const agents = useValue(store.$.customAgentList$);
  const state = useValue(store.$.customAgentsState$);
  // What ListStatus needs to tell how loading went and to try again. The list isn't loaded in
  // portions, so there is nothing more to fetch.
  const source = { state, reload: () => store.load(), loadMore: noop };
  // The void matters: React takes what an effect returns for its clean-up, and a promise is none.
  useEffect(() => void store.load(), [store]);
  // Called before the early return below, as hooks must run in the same order on every draw. Both
  // layouts draw its dialog, so one that is open has a place in either.
  const adding = useAddingAgents(chatStore);
  // With the agents a and b, an address without an id shows a, one with b shows b, and one with c
  // shows nothing, which leads to the status or the "not found" text below.
  const shown = agentId === undefined ? agents[0] : agents.find((agent) => agent.agentId === agentId);

  // Also true while the first load runs or after it failed, so the state is passed on to tell
  // these from a user who has no agents.
  if (agents.length === 0) {
    return (
      <main className={styles.page}>
        <NoList isLoading={state.kind === "loading"}>
          <ListStatus source={source} isEmpty>
            <EmptyState
              icon="i-hugeicons:headset"
              title={t("chatAgent.none")}
              action={<WaysToBegin adding={adding} />}
            >
              {t("chatAgent.noneHint")}
            </EmptyState>
          </ListStatus>
        </NoList>
        {adding.dialog}
      </main>
    );
  }
  // Whether the detail counts as open follows the address, not the agent shown: without an id the
  // first agent is filled in, yet the detail isn't open, and going back just drops the id. The key
  // gives each agent a fresh AgentDetail, so no state passes from one to the next.
  return (
    <main className={styles.page}>
      <ListAndDetail
        label={t("chatAgent.title")}
        head={<AddMenu adding={adding} />}
        list={<AgentList store={store} shownId={shown?.agentId} />}
        detailLabel={shown?.name}
        isDetailOpen={agentId !== undefined}
        back={t("chatAgent.title")}
        onBack={() => void navigate(agentPath(undefined))}
      >
        {shown ? (
          <AgentDetail key={shown.agentId} chatStore={chatStore} agent={shown} />
        ) : (
          <ListStatus source={source} isEmpty>
            <EmptyState icon="i-hugeicons:headset" title={t("chatAgent.notFound")} />
          </ListStatus>
        )}
      </ListAndDetail>
      {adding.dialog}
    </main>
  );
}

interface AddingProps {
  readonly adding: AddingAgents;
}

/**
 * The three ways as buttons, for a page that is still empty. Generating isn't marked busy while
 * another way is under way.
 */
function WaysToBegin({ adding }: AddingProps) {
  const t = useTranslate();
  const { isBusy, generate, createDirectly, paste } = adding;
  return (
    <div className={styles.ways}>
      <Button variant="primary" icon="i-hugeicons:sparkles" onClick={generate}>
        {t("chatAgent.aiGenerate.menuItem")}
      </Button>
      <Button busy={isBusy} icon="i-hugeicons:add-01" onClick={createDirectly}>
        {t("createDirectly")}
      </Button>
      <Button busy={isBusy} icon="i-hugeicons:clipboard" onClick={paste}>
        {t("pasteFromClipboard")}
      </Button>
    </div>
  );
}

/**
 * The same three ways behind one button, for a list that has agents. Here busy applies to the
 * button that opens the menu, and so to all of them.
 */
function AddMenu({ adding: { isBusy, generate, createDirectly, paste } }: AddingProps) {
  const t = useTranslate();
  return (
    <Menu>
      <MenuTrigger render={<Button block busy={isBusy} icon="i-hugeicons:add-01" />}>{t("add")}</MenuTrigger>
      <MenuContent>
        <MenuItem onClick={createDirectly}>
          <i className="i-hugeicons:add-01" />
          {t("createDirectly")}
        </MenuItem>
        <MenuItem onClick={paste}>
          <i className="i-hugeicons:clipboard" />
          {t("pasteFromClipboard")}
        </MenuItem>
        <MenuItem onClick={generate}>
          <i className="i-hugeicons:sparkles" />
          {t("chatAgent.aiGenerate.menuItem")}
        </MenuItem>
      </MenuContent>
    </Menu>
  );
}
