// The start-up of the whole client, top to bottom. Where modules extend the same method, the one installed last runs
// first, so the order of these lines is behaviour. Nothing here reads a file, sends a message or may throw.

import { fontAdvances } from "../data/font-advances";
import { installGuiClipGuard } from "../engine/gui-clip";
import { installGuiImageCache } from "../engine/gui-images";
import { installDiagnostics } from "./diagnostics";
import { installGatewayHttp } from "./gateway-http";
import { publish } from "./globals";
import { serverConfig } from "./server-config";
import { installStorageBridge } from "./storage";
import { textLayout } from "./text-layout";

export function installAll(): void {
	installGuiClipGuard();
	installGuiImageCache();
	publish("HV_SERVER_CONFIG", serverConfig());
	installGatewayHttp();
	installStorageBridge();
	installDiagnostics();
	publish("HV_FONT_ADVANCES", fontAdvances);
	publish("HV_TextLayout", textLayout);
}
