// What can be added to the world: the bag, the party, the mail … Each is one record that says what it wants from the
// session, and the session asks them in turn, the newest first. Whatever a feature leaves out doesn't concern it.

import type { CharacterRecord } from "../data/character-record";
import type { GameAction } from "../data/demo-catalogs";
import type { Control } from "../engine/gui";
import type { ClientCommand } from "../net/commands";
import type { ServerEvent, ServerEvents } from "../net/events";
import type { Gameplay } from "./gameplay";

type FieldNamed<End extends string> = Exclude<
	keyof Gameplay & `${string}${End}`,
	`${"toggle" | "create" | "show" | "open" | "close" | "update"}${string}`
>;
/** The session's field that holds a window. */
export type WindowName = FieldNamed<"Window" | "Modal"> | (keyof Gameplay & `server${"Cards" | "Dialog" | "Commerce"}`);
/** The session's field that holds something of the HUD. */
type HudPart = FieldNamed<"Group" | "Label" | "Cont" | "Dock">;

export interface Feature {
	/** No taps on the world under them; put away when the character leaves. */
	windows?: readonly WindowName[];
	/** How one of them is put away, where hiding it isn't enough. */
	closes?: Partial<Record<WindowName, () => void>>;
	/** Stands on the screen while one plays, and not while a map loads. */
	duringPlay?: readonly HudPart[];
	/** Something besides the windows holds the player's attention: a text being typed, a gesture. */
	isBusy?(): boolean;
	/** Asked before another window takes the place: false when it asks the player first, and calls `then` on a yes. */
	mayClose?(then: () => void): boolean;
	/** What the map server tells. The answer `true`: the event goes no further. */
	hears?: { readonly [Kind in keyof ServerEvents]?: (event: ServerEvent<Kind>) => unknown };
	/** What the player can do; the action window lists it. */
	actions?: readonly (GameAction & { does(): void })[];
	/** What is typed into the chat by its first word, in small letters. `false`: it was meant for somebody else. */
	commands?: Readonly<Record<`/${string}`, (rest: string) => unknown>>;
	/** Any other line typed there, with no blanks around it. True when it was meant for this feature. */
	words?(line: string): boolean;
	/** A character comes, already with its own values: begin afresh. */
	enter?(record: CharacterRecord | string): void;
	/** The character goes, still with all that is its own. */
	leave?(): void;
	/** A command that will not be sent: stop waiting for its answer. */
	refused?(command: ClientCommand): void;
}

declare module "./gameplay" {
	interface Gameplay {
		/** The newest first. */
		readonly features: readonly Feature[];
		addFeature(feature: Feature): void;
		/** A window or a gesture owns the screen: taps don't reach the world. */
		isAnyModalOpen(): boolean;
		executeAction(id: string): void;
		sendChatMessage(line: string): void;
		receiveServerEvent(event: ServerEvent): void;
		rejectQueuedSocialCommand(command: ClientCommand): void;
	}
}

type Hearer = (event: ServerEvent) => unknown;

export const controlOf = (game: Gameplay, name: WindowName | HudPart): Control | null | undefined =>
	game[name] as Control | null | undefined;

export const isOpen = (game: Gameplay, window: WindowName): boolean => Boolean(controlOf(game, window)?.isVisible);

export function hideAll(game: Gameplay, names: readonly (WindowName | HudPart)[] = []): void {
	for (const name of names) {
		const control = controlOf(game, name);
		if (control) control.isVisible = false;
	}
}

export function installFeatures(game: Gameplay): void {
	const features: Feature[] = [];
	game.HV_ACTIONS_DATA = [];
	const hearers = new Map<string, Hearer[]>();
	Object.assign(game, { features });

	game.addFeature = (feature) => {
		features.unshift(feature);
		for (const action of feature.actions ?? []) {
			if (!game.HV_ACTIONS_DATA.some(({ id }) => id === action.id)) game.HV_ACTIONS_DATA.push(action);
		}
		for (const [kind, hear] of Object.entries(feature.hears ?? {})) {
			hearers.set(kind, [hear as Hearer, ...(hearers.get(kind) ?? [])]);
		}
	};

	game.isAnyModalOpen = () =>
		features.some(({ windows, isBusy }) => windows?.some((name) => isOpen(game, name)) || isBusy?.());

	game.executeAction = (id) => {
		for (const { actions } of features) {
			const action = actions?.find((one) => one.id === id);
			if (action) return action.does();
		}
	};

	game.sendChatMessage = (line) => {
		const said = line.trim();
		const [, word = "", rest = ""] = /^(\/\S+)\s*(.*)$/s.exec(said) ?? [];
		const name = word.toLowerCase() as "/";
		features.some(
			({ commands, words }) =>
				(commands && Object.hasOwn(commands, name) && commands[name]!(rest) !== false) || words?.(said),
		);
	};

	game.receiveServerEvent = (event) => {
		hearers.get(event.type)?.some((hear) => hear(event) === true);
	};

	game.rejectQueuedSocialCommand = (command) => {
		for (const feature of features) feature.refused?.(command);
	};
}
