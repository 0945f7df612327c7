// The client is built once for all players of the tests.

import { buildClient } from "../host/build";

export default async function buildOnce(): Promise<void> {
	if (process.env.CLIENT_IS_BUILT) return;
	process.env.CLIENT_IS_BUILT = "yes";
	await buildClient();
}
