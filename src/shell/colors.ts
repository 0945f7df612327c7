// The colours in which the game tells things in passing: yellow warns, grey says that nothing came of it, blue brings
// news, red hurts, green went well, white is for everything else.

export const YELLOW = "#facc15";
export const GREY = "#94a3b8";
export const BLUE = "#38bdf8";
export const RED = "#f87171";
export const GREEN = "#22c55e";
/** Something has changed hands, or a wound has closed. */
export const PALE_GREEN = "#86efac";
export const WHITE = "#ffffff";
