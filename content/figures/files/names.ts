// Where the client looks for files. Those in the equipment folder it only meets through tables.

import { createHash } from "node:crypto";

/** 24 hexadecimal digits that stay the same from run to run. */
export const codeOf = (name: string): string => createHash("sha256").update(name).digest("hex").slice(0, 24);

export const equipment = (file: string): string => `hv/equipment/${file}`;

export const raw = (file: string): string => `hv/raw/${file}`;
