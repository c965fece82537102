/*
 * Starts several changes of the mounted disks at once and checks that each builds on the one
 * before, both in what the service is told and in what is kept at the end.
 */
import { expect, test } from "vitest";
import { MountedDisks } from "./mounted-disks";

test("disks that are mounted and removed while the service hasn't answered yet don't undo each other", async () => {
  const fixed = { hostPath: "/store", containerPath: "/store", containerDirName: "store" };
  const photos = { hostPath: "/home/alex/photos", containerDirName: "photos" };
  const music = { hostPath: "/home/alex/music", containerDirName: "music" };
  const told: string[] = [];
  const disks = new MountedDisks("u1", fixed, async (mountPoints) => {
    // Holds back the answer, so that the later calls are made while the first is under way.
    await Promise.resolve();
    told.push(mountPoints.map(({ containerDirName }) => containerDirName).join(" "));
  });
  await Promise.all([disks.mount(photos), disks.mount(photos), disks.mount(music), disks.remove(photos)]);
  // The second mount of photos replaces the first, hence no "photos photos".
  expect(told).toEqual(["store photos", "store photos", "store photos music", "store music"]);
  expect(disks.mountPoints$.peek().map(({ hostPath }) => hostPath)).toEqual(["/store", "/home/alex/music"]);
});
