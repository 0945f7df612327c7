// Questions to the gateway about one character: at most one of a kind at a time, kept where leaving the world can give
// it up. An answer for a character that has left is never heard.

import { type AccountReply, askGateway, type GatewayQuestion } from "../net/gateway-question";
import type { Gameplay, HeldRequest } from "./gameplay";

const LONGEST = 15_000;

export function askForCharacter(
	game: Gameplay,
	field: HeldRequest,
	question: Pick<GatewayQuestion, "method" | "path" | "body">,
	answered: (reply: AccountReply) => void,
): void {
	let over = false;
	const sameStay = game.stay.stamp();
	const request = askGateway({ ...question, session: true, timeout: LONGEST }, (reply) => {
		over = true;
		if (!sameStay()) return;
		game[field] = null;
		answered(reply);
	});
	// A question that can't even be asked has been answered by now.
	if (!over) game[field] = request;
}
