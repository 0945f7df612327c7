// What can be added to the world: the bag, the party, the mail … Each is one record that says what it wants from the
// session, and the session asks them in turn, the newest first. Whatever a feature leaves out doesn't concern it.
//
// `online/moments.ts` adds what happens in the world to the record: every frame, a map that stands, somebody who comes, goes
// or is tapped, and what can be done for another player.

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
export type WindowName =
	| FieldNamed<"Window" | "Modal">
	| (keyof Gameplay & `server${"Cards" | "Dialog" | "Commerce" | "SkillMenuPanel"}`)
	| (keyof Gameplay & "playerMenu");
/** The session's field that holds something of the HUD. */
type HudPart = FieldNamed<"Group" | "Label" | "Cont" | "Dock">;

export interface Feature {
	/**
	 * Its windows, by the session's field: `{ partyWindow: {} }`. The world takes no taps while one is open. They share the
	 * middle of the screen, so each is opened with `game.openInPlace`, and put away when the character falls or leaves.
	 */
	windows?: Partial<Record<WindowName, WindowManners>>;
	/** What the player can do. The action window lists it, and fast slots take it. */
	actions?: readonly (GameAction & { does(): void })[];
	/**
	 * What is typed into the chat by its first word, in small letters; it hears the rest of the line (`game/typed.ts` takes
	 * names out of it). The answer is a text: the player reads why it can't be done now. `false`: it was meant for somebody
	 * else.
	 */
	commands?: Readonly<Record<`/${string}`, (rest: string) => unknown>>;
	/** Any other line typed there, with no blanks around it. True when it was meant for this feature. */
	words?(line: string): boolean;

	/** What the map server tells. The answer `true`: the event goes no further. */
	hears?: { readonly [Kind in keyof ServerEvents]?: (event: ServerEvent<Kind>) => unknown };
	/** A command that will not be sent. Whoever waits for its answer with a `OneCommand` need not listen. */
	refused?(command: ClientCommand): void;
	/** A character comes, already with its own values: begin afresh. */
	enter?(record: CharacterRecord | string): void;
	/** The character goes, still with all that is its own. */
	leave?(): void;

	/** The HUD has been built: time to hang something into it. */
	hudBuilt?(): void;
	/** Builds what the first minutes will ask for; once a run, after the HUD and mostly while the player looks at the list. */
	ahead?(): void;
	/** Stands on the screen while one plays, and not while a map loads. */
	duringPlay?: readonly HudPart[];
	/** Something besides the windows holds the player's attention: a text being typed, a gesture. */
	isBusy?(): boolean;
}

/** How a window gets on with the others. */
export interface WindowManners {
	/** Puts it away, where hiding it isn't enough. */
	close?(): void;
	/** Draws it anew: it is open, and what can be done now has changed. Somebody rose, a map stands, the line is back. */
	redraw?(): void;
	/** False while closing it would lose a draft. When `then` is given it asks the player, and calls `then` on a yes. */
	mayClose?(then?: () => void): boolean;
	/** "stays": it is closed by the player before another one opens. "apart": it has no part in the middle of the screen. */
	place?: "stays" | "apart";
	/** They can be open together with it. */
	beside?: readonly WindowName[];
	/** What the player reads when another one has to be closed before this one. */
	closeFirst?: string;
}

declare module "./gameplay" {
	interface Gameplay {
		/** The newest first. */
		readonly features: readonly Feature[];
		/** Those of all features. */
		readonly windows: ReadonlyMap<WindowName, WindowManners>;
		/** The actions of all features, the oldest first. */
		readonly HV_ACTIONS_DATA: GameAction[];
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
	const windows = new Map<WindowName, WindowManners>();
	const hearers = new Map<string, Hearer[]>();
	Object.assign(game, { features, windows, HV_ACTIONS_DATA: [] });

	game.addFeature = (feature) => {
		features.unshift(feature);
		for (const [name, ways] of Object.entries(feature.windows ?? {})) windows.set(name as WindowName, ways);
		for (const action of feature.actions ?? []) {
			if (!game.HV_ACTIONS_DATA.some(({ id }) => id === action.id)) game.HV_ACTIONS_DATA.push(action);
		}
		for (const [kind, hear] of Object.entries(feature.hears ?? {})) {
			hearers.set(kind, [hear as Hearer, ...(hearers.get(kind) ?? [])]);
		}
	};

	game.isAnyModalOpen = () => {
		for (const name of windows.keys()) if (isOpen(game, name)) return true;
		return features.some(({ isBusy }) => isBusy?.());
	};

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
		for (const { commands, words } of features) {
			const answer = commands && Object.hasOwn(commands, name) ? commands[name]!(rest) : false;
			if (typeof answer === "string") game.warn(answer);
			if (answer !== false || words?.(said)) return;
		}
	};

	game.receiveServerEvent = (event) => {
		hearers.get(event.type)?.some((hear) => hear(event) === true);
	};

	game.rejectQueuedSocialCommand = (command) => {
		for (const feature of features) feature.refused?.(command);
	};
}
