import { afterAll } from "vitest";
import { closeTestPage } from "./open-test-page";

afterAll(closeTestPage);
