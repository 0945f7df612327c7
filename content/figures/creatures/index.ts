import { bat } from "./bat";
import type { Creature } from "./creature";
import { grub } from "./grub";
import { jelly } from "./jelly";
import { moonRabbit } from "./moon-rabbit";
import { mushroom } from "./mushroom";
import { wolf } from "./wolf";

export const CREATURES: readonly Creature[] = [jelly(), moonRabbit(), grub(), wolf(), mushroom(), bat()];
