// Many actions name the same few pictures. Those that have one of their own are listed here, with its file.

import files from "./made/action-icons";

export const actionIcons: Readonly<Record<string, string>> = files;
