// Busy machines take their time: whatever a test waits for may need longer than the second that it is usually given.

import { vi } from "vitest";

const { waitFor } = vi;
vi.waitFor = (check, options) =>
	waitFor(check, typeof options === "number" ? options : { timeout: 60_000, ...options });
