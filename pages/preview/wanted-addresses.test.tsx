import { act, cleanup, render } from "@testing-library/react";
import { afterEach, expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { VideoPlayer } from "./media/video-player";
import { ComingPicture } from "./pictures/coming-picture";
import { wantAddress } from "./wanted-addresses";

afterEach(cleanup);

test("what lies in the user's own network is asked for only when the user wants it, whoever shows it", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const router = "http://192.168.0.1/restart";
  const asked = async () => {
    const { container, unmount } = render(
      <>
        <ComingPicture url={router} />
        <VideoPlayer address={router} />
      </>,
    );
    await act(async () => {});
    const sources = Array.from(container.querySelectorAll("img, video"), (element) =>
      element.getAttribute("src"),
    );
    unmount();
    return sources;
  };
  expect(await asked()).toEqual([null, null]);
  wantAddress(router);
  expect(await asked()).toEqual([router, router]);
});
