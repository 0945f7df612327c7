// The packs of further regions, as the workshop has packed them: their list, and which of them brings a map. There are
// none before somebody plays with packs.

import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import type { ContentPack, PackedContent } from "../../src/shell/content-pack";
import { text } from "./given";
import { Refusal } from "./refusal";
import type { Routes } from "./server";

export const ARCHIVES = fileURLToPath(new URL("../../assets/packs/", import.meta.url));

function regions(): readonly ContentPack[] {
	const list = join(ARCHIVES, "packs.json");
	return existsSync(list) ? (JSON.parse(readFileSync(list, "utf8")) as PackedContent).regions : [];
}

export const contentRoutes: Routes = {
	open: {
		"GET /api/content/catalog": () => ({ packs: regions() }),
		"GET /api/content/map"({ given }) {
			const pack = regions().find(({ maps }) => maps?.includes(text(given.name)));
			if (!pack) throw new Refusal("Tiada pek untuk peta ini.", 404);
			return { pack };
		},
	},
	own: {},
};
