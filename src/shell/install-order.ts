// The start-up of the whole client, top to bottom. Where modules extend the same method, the one installed last runs
// first, so the order of these lines is behaviour. Nothing here reads a file, sends a message or may throw.

import { publish } from "./globals";
import { serverConfig } from "./server-config";

export function installAll(): void {
	publish("HV_SERVER_CONFIG", serverConfig());
}
