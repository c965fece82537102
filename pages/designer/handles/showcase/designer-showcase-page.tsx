import { OverlayScrollbar } from "#/pages/kit/theme/overlay-scrollbar";
import { ChatTopBar } from "#/pages/kit/top-bar";
import { AllSpecimens } from "./all-specimens";
import showcase from "#/pages/kit/showcase/showcase-page.module.css";

/** Every widget of the designer in every state, for who builds nodes and forms. Only development builds have it. */
export function DesignerShowcasePage() {
  return (
    <div className={showcase.page}>
      <ChatTopBar title="Showcase of the designer" />
      <OverlayScrollbar className={showcase.scroller}>
        <AllSpecimens />
      </OverlayScrollbar>
    </div>
  );
}
