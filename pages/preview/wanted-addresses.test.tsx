/*
 * Checks when foreign or nearby addresses load: not before a click or a call of wantAddress, and
 * then how far that consent reaches. The set of wanted addresses belongs to the module and
 * outlives each rendering, so the tests use different addresses where they need a fresh start.
 */
import { act, fireEvent, render } from "@testing-library/react";
import { Fragment } from "react";
import { expect, onTestFinished, test } from "vitest";
import { replaceDeployment } from "#/pages/client/deployment";
import { renderInEnglish } from "#/pages/kit/render-in-english";
import { AttachmentView } from "./files/attachment-view";
import { LoadOnClick, PublishedText } from "./load-on-click";
import { VideoPlayer } from "./media/video-player";
import { ComingPicture } from "./pictures/coming-picture";
import { wantAddress } from "./wanted-addresses";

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
    // The second rendering starts anew, so only the remembered address can make the difference.
    unmount();
    return sources;
  };
  expect(await asked()).toEqual([null, null]);
  wantAddress(router);
  expect(await asked()).toEqual([router, router]);
});

test("a file in the user's own network can be saved once its place has been named", async () => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const { getByRole, getAllByRole } = renderInEnglish(
    <AttachmentView attachment={{ url: "http://192.168.0.1/off", name: "report.pdf" }} />,
  );
  // The download button is missing until the place has been agreed to.
  expect(getAllByRole("button").map(({ textContent }) => textContent)).toEqual([
    "Load content from 192.168.0.1",
  ]);
  fireEvent.click(getByRole("button"));
  getByRole("button", { name: "Download" });
});

test.each([
  ["an answer, whose addresses may hold what the user has said", Fragment, 1],
  ["a published text", PublishedText, 2],
])("a click on a picture shows those of its host: in %s", async (_, Text, shown) => {
  onTestFinished(replaceDeployment({ endpoints: {} }));
  const names = [
    "https://a.test/1",
    "https://a.test/2",
    "https://b.test/3",
    "http://192.168.0.1/4",
    "http://192.168.0.1/5",
  ];
  // The number in the query keeps the two cases apart: an address wanted in the first would
  // otherwise load at once in the second.
  const { container, getAllByRole } = renderInEnglish(
    <Text>
      {names.map((name) => (
        <LoadOnClick key={`${shown}${name}`} address={`${name}?${shown}`}>
          <img alt={name} />
        </LoadOnClick>
      ))}
    </Text>,
  );
  // The buttons are looked up again for the last place, since the first click takes some away.
  for (const place of [0, -1]) fireEvent.click(getAllByRole("button").at(place)!);
  expect(Array.from(container.querySelectorAll("img"), ({ alt }) => alt)).toEqual([
    ...names.slice(0, shown),
    names[4],
  ]);
});
