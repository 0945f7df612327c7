// Names of the files in the equipment folder, which the client only ever meets through tables.

import { createHash } from "node:crypto";

/** 24 hexadecimal digits that stay the same from run to run. */
export const codeOf = (name: string): string => createHash("sha256").update(name).digest("hex").slice(0, 24);

export const equipment = (file: string): string => `equipment/${file}`;
