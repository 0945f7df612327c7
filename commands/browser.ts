// How the browser is started wherever nobody sits before it.

/** It draws worlds on the processor. */
export const BROWSER = ["--use-angle=swiftshader", "--enable-unsafe-swiftshader", "--ignore-gpu-blocklist"];

/**
 * Putting the page together around the world takes ten times as much of the processor as the world itself. The old way is
 * quick, but the page's own script pays for it, so not where that is measured.
 */
export const BROWSER_FOR_TESTS = [...BROWSER, "--disable-gpu-compositing"];
