// The short way to the storage: a word with the nearest of its keepers. Whether she stands near enough, she decides.

import type { Actor } from "../../game/actors";
import type { Gameplay } from "../../game/gameplay";
import { isTownsfolk } from "../../net/unit-kinds";
import { GREY } from "../../shell/colors";
import { extend } from "../../shell/extend";

export function installWayToStorage(game: Gameplay): void {
	extend(game, "openKafraDialog", (next) => () => {
		if (!game.serverOnline) return next();
		const { x, z } = game.playerMesh!.position;
		const away = ({ mesh }: Actor): number => Math.hypot(mesh.position.x - x, mesh.position.z - z);
		const [nearest] = game.monsters
			.filter(({ serverKind, name }) => isTownsfolk(serverKind) && /kafra/i.test(name ?? ""))
			.sort((one, other) => away(one) - away(other));
		if (nearest) game.talkToServerNpc(nearest.serverId!);
		else game.spawnNotificationPopup("Pergi dekat Kafra dahulu.", GREY);
	});

	extend(game, "executeKafraAction", (next) => (service, done) => {
		if (game.serverOnline) game.openKafraDialog();
		else next(service, done);
	});
}
