import { cleanup, configure } from "@testing-library/react";
import { afterEach } from "vitest";

// A busy machine takes its time.
configure({ asyncUtilTimeout: 20_000 });

// The tests of a worker share one page.
afterEach(() => {
  cleanup();
  sessionStorage.clear();
  localStorage.clear();
});
