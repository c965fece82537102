/*
 * Provides the context for editors of values, and adds to it a `choosePath` that opens a picker of
 * cloud files. A call stores the request together with the function that settles its promise; the
 * picker is drawn while a request is stored, and its answer goes back to the caller.
 */
import { type ReactNode, useMemo, useState } from "react";
import { lazyView } from "#/pages/kit/lazy-module";
import { useTranslate } from "#/pages/kit/use-translate";
import { type HandleEditor, HandleEditorContext, type PathRequest } from "./handle-editor-context";

interface HandleEditorProviderProps {
  /** Another one redraws all rows. */
  readonly editor: Omit<HandleEditor, "choosePath">;
  readonly children: ReactNode;
}

interface OpenRequest extends PathRequest {
  readonly answer: (path: string | undefined) => void;
}

const CloudPathPicker = lazyView(
  async () => (await import("#/pages/storage/cloud-path-picker")).CloudPathPicker,
);

/** Gives the editors of values what they need beside the values. Paths are chosen among the user's cloud files. */
export function HandleEditorProvider({ editor, children }: HandleEditorProviderProps) {
  const t = useTranslate();
  const [request, setRequest] = useState<OpenRequest>();
  const value = useMemo<HandleEditor>(
    () => ({
      ...editor,
      choosePath: (asked) => new Promise((answer) => setRequest({ ...asked, answer })),
    }),
    [editor],
  );
  return (
    <HandleEditorContext value={value}>
      {children}
      {request && (
        <CloudPathPicker
          {...request}
          title={t(`applets.runtimeInputs.${request.type === "directory" ? "selectDir" : "selectFile"}`)}
          onChoose={request.answer}
          onClose={() => {
            // Closing without a choice answers with undefined. After a choice this call does
            // nothing, as a promise settles only once. Choosing alone doesn't clear the request,
            // so the picker goes away only through here.
            request.answer(undefined);
            setRequest(undefined);
          }}
        />
      )}
    </HandleEditorContext>
  );
}
