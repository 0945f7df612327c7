/** Finds Chromium, or installs it, and names its program in the setting CHROMIUM. */
export function readyBrowser(): Promise<void>;
