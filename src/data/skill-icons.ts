// The skill icons that ship with the client.

import files from "./made/skill-icons";

export const skillIcons: ReadonlySet<string> = new Set<string>(files);
