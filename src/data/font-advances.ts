// How wide the interface face draws each sign: code point to thousandths of an em.

import made from "./made/font-advances";

export const fontAdvances = made as Readonly<Record<number, number>>;
