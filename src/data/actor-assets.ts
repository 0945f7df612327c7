// Which sprite each monster and townsman of the server is drawn with, by class.

import table from "./made/actor-assets";

export const actorAssets: Record<string, string> = table;
