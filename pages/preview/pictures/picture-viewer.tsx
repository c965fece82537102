import { Image } from "antd";
import type { Picture } from "./picture";
import { PictureButtons } from "./picture-buttons";
import styles from "./picture-viewer.module.css";
import type { PictureActions } from "./use-picture-actions";

interface PictureViewerProps {
  readonly pictures: readonly Picture[];
  readonly index: number;
  readonly actions: PictureActions;
  readonly onIndex: (index: number) => void;
  readonly onClose: () => void;
}

/** Pictures as large as the window, to zoom, turn and leaf through. */
export default function PictureViewer({ pictures, index, actions, onIndex, onClose }: PictureViewerProps) {
  return (
    <Image.PreviewGroup
      items={pictures.map(({ url, alt }) => ({ src: url, alt }))}
      styles={{ popup: { mask: { background: "var(--picture-stage)" } } }}
      preview={{
        open: true,
        current: index,
        onChange: onIndex,
        countRender: (current, total) => total > 1 && `${current} / ${total}`,
        onOpenChange: (isOpen) => isOpen || onClose(),
        actionsRender: (own) => (
          <div className={styles.actions}>
            {own}
            <PictureButtons picture={pictures[index]!} actions={actions} />
          </div>
        ),
      }}
    />
  );
}
