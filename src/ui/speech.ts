// What the player's own character says, over its head, and its name below its feet.

import { hangBalloon, isSpokenOver } from "../engine/balloon";
import { Rectangle, TextBlock } from "../engine/gui";
import { placeOnScreen } from "../engine/projection";
import type { Gameplay } from "../game/gameplay";
import { nameSize } from "../kit/slim";
import { LINE, layOutSpeech, type TextLayoutLabel, textLabel, textWidth } from "../kit/text-layout";
import { onScreenSize } from "../kit/window-kit";
import { WHITE } from "../shell/colors";

declare module "../game/gameplay" {
	interface Gameplay {
		speechBubbleGui: Rectangle | null;
		speechBubbleTxt: TextLayoutLabel | null;
		/** What is left of the bubble's time, in ms. */
		speechBubbleLife: number;
		characterNameLabel: TextBlock | null;
		setupSpeechBubbleHUD(): void;
		showSpeechBubble(text?: string): void;
		updateSpeechBubble(frameMs: number): void;
		setupCharacterNameHUD(): void;
		/** Keeps the name below the feet; once a frame. */
		placeCharacterName(): void;
	}
}

/** Of the place in whose middle the name stands. */
const NAME_PLACE = 640;
const LIFE = 5000;
const FADING = 600;
/** From the player's middle to above the head, in world units; and from there up to the bubble, in pixels. */
const HEAD = 1.35;
const ABOVE_HEAD = 32;
const BELOW_FEET = 22;

export function installSpeech(game: Gameplay): void {
	game.speechBubbleGui = null;
	game.speechBubbleTxt = null;
	game.speechBubbleLife = 0;
	game.characterNameLabel = null;
	game.addFeature({
		duringPlay: ["characterNameLabel"],
		enter: () => {
			game.speechBubbleLife = 0;
			if (game.speechBubbleGui) game.speechBubbleGui.isVisible = false;
		},
	});
	const place = { x: 0, y: 0 };
	let comesLast = (): void => {};

	game.setupSpeechBubbleHUD = () => {
		if (!game.hudAdt || game.speechBubbleGui) return;
		const bubble = new Rectangle("playerSpeechBubble");
		bubble.background = "#3b3b3bb3";
		bubble.color = "#858585aa";
		bubble.thickness = 2;
		bubble.cornerRadius = 10;
		bubble.isVisible = false;
		game.speechBubbleGui = bubble;
		game.speechBubbleLife = 0;
		comesLast = hangBalloon(game.hudAdt, bubble, true);
	};

	game.showSpeechBubble = (text) => {
		if (!text?.trim() || !game.hudAdt) return;
		game.setupSpeechBubbleHUD();
		comesLast();
		const bubble = game.speechBubbleGui!;
		const { width, height, lines } = layOutSpeech(text);
		bubble.width = `${width}px`;
		bubble.height = `${height}px`;
		game.speechBubbleTxt?.dispose();
		const label = textLabel("playerSpeech", width - 32, lines.length * LINE, 27, WHITE, true);
		label.text = lines.join("\n");
		bubble.addControl(label);
		game.speechBubbleTxt = label;
		game.speechBubbleLife = LIFE;
		bubble.alpha = 1;
		bubble.isVisible = true;
		game.updateSpeechBubble(0);
	};

	game.updateSpeechBubble = (frameMs) => {
		const bubble = game.speechBubbleGui;
		if (!bubble?.isVisible) return;
		game.speechBubbleLife -= frameMs;
		if (game.speechBubbleLife <= 0) {
			game.speechBubbleLife = 0;
			bubble.isVisible = false;
			return;
		}
		if (!game.playerMesh || !game.scene?.activeCamera || !game.hudAdt) return;
		const { x, y, z } = game.playerMesh.position;
		const inView = placeOnScreen(game.hudAdt, game.scene, x, y + HEAD, z, place);
		bubble.alpha = inView ? Math.min(1, game.speechBubbleLife / FADING) : 0;
		if (!inView) return;
		bubble.leftInPixels = place.x;
		bubble.topInPixels = place.y - ABOVE_HEAD;
	};

	game.setupCharacterNameHUD = () => {
		if (!game.hudAdt || game.characterNameLabel) return;
		const name = new TextBlock("characterNameLabel", game.charName);
		let size = 0;
		const write = (): void => {
			// The longest names of wide letters need more, or they would hang out on one side only.
			const room = Math.max(NAME_PLACE, textWidth(name.text, size));
			game.applyDIYCenter(name, name.text, size, room);
			name.width = `${room}px`;
		};
		name.onTextChangedObservable.add(write);
		onScreenSize(game.hudAdt, (width) => {
			size = nameSize(width);
			write();
		});
		name.color = WHITE;
		name.outlineWidth = 2;
		name.outlineColor = "#000000";
		name.zIndex = 1;
		name.isVisible = !game.isGameplayLoading;
		game.characterNameLabel = name;
		game.hudAdt.addControl(name);
	};

	game.placeCharacterName = () => {
		const name = game.characterNameLabel;
		const anchor = game.characterNameAnchor;
		if (!name || !anchor || !game.hudAdt || !game.scene || !game.playerMesh) return;
		const { position, scaling } = game.playerMesh;
		// Whoever plays dead lies flat, and has the name with them.
		const feet = position.y + anchor.position.y * scaling.y;
		if (!placeOnScreen(game.hudAdt, game.scene, position.x, feet, position.z, place)) return;
		// In whole pixels: while one walks on evenly the name stands still, and the HUD need not be drawn anew.
		name.leftInPixels = place.x;
		name.topInPixels = place.y + BELOW_FEET;
		// Whoever stands before one speaks where the name is, and it would hide their words.
		const { idealRatio } = game.hudAdt;
		const screen = game.hudAdt.getSize();
		const size = nameSize(screen.width / idealRatio);
		const width = textWidth(name.text, size) * idealRatio;
		const height = size * idealRatio;
		const left = screen.width / 2 + place.x * idealRatio - width / 2;
		const top = screen.height / 2 + (place.y + BELOW_FEET) * idealRatio - height / 2;
		name.notRenderable = isSpokenOver(game.hudAdt, { left, top, width, height });
	};
}
