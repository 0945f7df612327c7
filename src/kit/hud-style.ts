// The colours of the game's own windows: the deep violet of the town at dusk, and its lamps.

import type { Look } from "./window-kit";

export const PAPER = "#fdf3dc";
export const LAMP = "#f2c879";
export const FAINT = "#b9aecb";
export const GOLD = "#facc15";
export const REFUSED = "#ef4444";
/** The line around skills and what is told of them. */
export const ASH = "#858585";

export const FRAME: Look = { fill: "#231b33e0", border: "#c99a5b", line: 2, round: 14 };
export const WELL: Look = { fill: "#130e1fd9", border: "#6d5a7e", line: 1, round: 8 };
export const BUTTON: Look = { fill: "#46345ee6", border: "#e0b06c", line: 2, round: 10 };
export const WINDOW: Look = { fill: "#231b33fa", border: "#c99a5b", line: 3, round: 16 };
export const BAR: Look = { fill: "#130e1fe6", border: "#8b7398", line: 1, round: 8 };
/** Where one deals with the map server: plain as a counter. */
export const COUNTER: Look & { ink: string } = { fill: "#555555", border: "#999999", line: 1, round: 8, ink: "white" };
