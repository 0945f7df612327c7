// The guild, as the protocol knows it: what is told of it, and what the player asks for.

import type { ProtocolFeature } from "../../protocol";
import { guildReaders } from "./news";
import { guildWriters } from "./requests";
import { leaveGuild } from "./state";

export const guild: ProtocolFeature = {
	begins: leaveGuild,
	leaves({ guild }) {
		guild.invite = null;
		guild.allianceInvite = null;
	},
	reads: guildReaders,
	writes: guildWriters,
};
