/*
 * Holds the editor's state in a reducer and hands it down to toolbar, stage and controls, which
 * answer with events. The outer component starts the state, follows new requests to open pictures
 * and keeps the draft. The inner one exists while there is a picture: it loads and measures it,
 * lays it out, and gathers from state and layout what an edit needs when it is sent.
 */
import { type Dispatch, useEffect, useReducer, useRef, useState } from "react";
import { EmptyState } from "#/pages/kit/empty-state";
import { useTranslate } from "#/pages/kit/use-translate";
import type { Picture } from "#/pages/preview/pictures/picture";
import { usePictureLoading } from "#/pages/preview/pictures/picture-loading";
import { editTools, type ImageEditTool, offeredTools } from "./edit-tools";
import { EditorControls } from "./editor-controls";
import type { EditorConversation } from "./editor-conversation";
import { EditorStage } from "./editor-stage";
import {
  type EditorEvent,
  type EditorPictures,
  type EditorState,
  openEditor,
  reduceEditor,
  shownTurns,
} from "./editor-state";
import { EditorToolbar } from "./editor-toolbar";
import { layOutPicture } from "./outpaint-frame";
import { saveEditedPicture } from "./save-edited-picture";
import { turnSize } from "./size";
import { useElementSize } from "./use-element-size";
import { usePictureEdit } from "./use-picture-edit";
import styles from "./image-editor.module.css";

interface ImageEditorProps {
  readonly conversation: EditorConversation;
  /** What the user wants to edit. Another object asks for it anew. */
  readonly opened: EditorPictures;
  readonly onClose: () => void;
  readonly tools?: readonly ImageEditTool[];
}

/** Changes pictures of a conversation by asking the assistant there. What comes back can be changed further. */
export function ImageEditor({ opened, ...editor }: ImageEditorProps) {
  const t = useTranslate();
  const { draft$ } = editor.conversation;
  // The initial state is made once, at the first render. The draft is read only then; afterwards
  // the prompt in the state leads and the draft follows.
  const [state, dispatch] = useReducer(reduceEditor, opened, () => ({
    ...openEditor(opened),
    prompt: draft$.peek(),
  }));
  const [latest, setLatest] = useState(opened);
  // Compared by identity, so an equal list in a new object opens again. Setting latest during the
  // render makes the condition false in the next one; without that the renders would never end.
  if (latest !== opened) {
    setLatest(opened);
    dispatch({ type: "open", ...opened });
  }
  // An answer in vain leaves the prompt as it was, so errorText has to start the effect too.
  const { prompt, errorText } = state;
  // Also what was sent in vain.
  useEffect(() => draft$.set(prompt), [draft$, prompt, errorText]);

  // Undefined when the list is empty, as the index is then 0. The hooks that need a picture are in
  // OpenEditor for that reason.
  const picture = state.pictures[state.index];
  if (!picture) return <EmptyState icon="i-hugeicons:image-02" title={t("imageEditor.empty")} />;
  return <OpenEditor {...editor} picture={picture} state={state} dispatch={dispatch} />;
}

interface OpenEditorProps extends Omit<ImageEditorProps, "opened"> {
  readonly picture: Picture;
  readonly state: EditorState;
  readonly dispatch: Dispatch<EditorEvent>;
}

function OpenEditor(props: OpenEditorProps) {
  const { conversation, onClose, tools = offeredTools, picture, state, dispatch } = props;
  const t = useTranslate();
  const image = useRef<HTMLImageElement>(null);
  const loading = usePictureLoading(picture.url);
  const [room, roomSize] = useElementSize();
  const { phase, send } = usePictureEdit(conversation, state.awaited, dispatch);

  const turns = shownTurns(state);
  const { tool, prompt, outpaint } = state;
  // The choice stays in the state when another tool is chosen, but must not shape the layout then.
  const framing = tool === "outpaint" ? outpaint : undefined;
  // Missing until both the picture and the room for it have been measured.
  const layout = loading.size && roomSize && layOutPicture(turnSize(loading.size, turns), roomSize, framing);

  // Strokes also outlast a change of tool, so they go along only with a tool that needs a mask.
  // The image element is read when the user sends, since the ref is still empty during the first
  // render.
  const sendEdit = () =>
    void send({
      picture,
      turns,
      tool,
      prompt: prompt.trim(),
      strokes: editTools[tool].needsMask ? state.strokes : [],
      outpaint: framing && layout && { choice: framing, layout },
      shown: image.current!,
      shownSize: layout?.picture,
    });
  const sending = { state, phase, onSend: sendEdit };
  return (
    <section className={styles.editor} aria-label={t("chat.connectorAsyncAction.editImage")}>
      <EditorToolbar
        state={state}
        dispatch={dispatch}
        tools={tools}
        onSave={() => void saveEditedPicture(picture, turns, image.current!, t)}
        onClose={onClose}
      />
      <EditorStage {...{ state, dispatch, loading, layout, room, image, sending }} />
      <EditorControls dispatch={dispatch} {...sending} />
    </section>
  );
}
