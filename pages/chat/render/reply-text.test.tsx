/*
 * Renders one text with container paths in words, code and addresses, and checks that host paths
 * appear in what is read but nowhere in a tag.
 */
import { afterEach, expect, onTestFinished, test } from "vitest";
import { cell } from "#/base/cell";
import { replaceDeployment } from "#/pages/client/deployment";
import { leaveUser, renderForUser } from "#/pages/session/render-for-user";
import { MessageContext } from "./message-context";
import { createPathTranslator } from "./mount-paths";
import { ReplyText } from "./reply-text";

afterEach(leaveUser);

test("readers see their own names for folders, and no address tells them", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const toHostPaths$ = cell(
    createPathTranslator([{ containerPath: "/zavik-driver/a", hostPath: "/home/me" }]),
  );
  // The angle brackets let the link address hold a space, so the path in it stands apart like one
  // in plain words.
  const text = `**/zavik-driver/a/1**, [2](<https://b.example/? /zavik-driver/a>) and \`/zavik-driver/a/3\`

    ls /zavik-driver/a/4

[image: https://b.example/? /zavik-driver/a/5.png]
[file-preview: /zavik-driver/a/6.pdf]`;
  const bubble = { kind: "text", text$: cell(text), isGrowing: false };
  const { container } = await renderForUser(
    <MessageContext value={{ toHostPaths$ } as never}>
      <ReplyText bubble={bubble as never} />
    </MessageContext>,
  );
  const told = container.innerHTML.match(/[^<>]*\/home\/me[^<>]*/g); // words and tags, each with all that it holds
  // A path in an attribute would add its whole tag to the matches, so three entries also prove
  // that link, image and preview tell nothing.
  expect(told).toEqual(["/home/me/1", "/home/me/3", "ls /home/me/4"]);
});
