/*
 * Shows icons given as text, and a picker to choose one. Whether somebody picks an icon or uploads
 * a picture, the result ends up as one string in `chosen`, which the button then draws.
 */
import { useState } from "react";
import { formatIconSpec } from "#/pages/client/icon-spec";
import { Button } from "../button";
import { DesignerIcon } from "../icons/designer-icon";
import { IconPickerPopover } from "../icons/icon-picker-popover";
import { Specimen } from "./specimen";
import styles from "./showcase-page.module.css";

/**
 * Different forms of `src`: a set and a name, the same with a colour, and an emoji. Each string is
 * also the React key, so none may occur twice.
 */
const icons = [":carbon:add:", ":carbon:add:#E37933", ":logos:python:", ":mdi:home:", "🙂", ":carbon:none:"];

export function Icons() {
  // A picked icon is stored as `formatIconSpec` writes it, an uploaded picture as an object URL,
  // which is valid only as long as this document lives.
  const [chosen, setChosen] = useState(":zavik:value:");
  const missing = <i className="i-hugeicons:image-not-found-01" />;
  return (
    <Specimen title="Icons that users choose">
      {icons.map((icon) => (
        <DesignerIcon key={icon} className={styles.icon} src={icon} fallback={missing} />
      ))}
      <IconPickerPopover
        upload
        onChange={(icon) => setChosen(formatIconSpec(icon))}
        onUpload={(picture) => setChosen(URL.createObjectURL(picture))}
      >
        <Button>
          <DesignerIcon src={chosen} /> Choose
        </Button>
      </IconPickerPopover>
    </Specimen>
  );
}
