// The map module under the names by which the host and later modules find it.

import { publish } from "../shell/globals";
import { HVBinaryReader } from "./binary-reader";
import { parseCollision } from "./collision-file";
import { buildFountain } from "./fountain";
import { parseGround } from "./ground-file";
import { mapLoader } from "./map-loader";
import { parseModel } from "./model-file";
import { buildModel, placeModel } from "./model-mesh";
import { buildTerrain } from "./terrain";
import { buildWater } from "./water";
import { parseWorld } from "./world-file";

/**
 * Each entry pairs the parser of one file kind with the functions that turn its result into
 * meshes; collision and world data have none here.
 */
export const mapParsers = {
	ground: {
		parse: parseGround,
		buildMesh: buildTerrain,
		buildWaterMesh: buildWater,
		buildFountainWater: buildFountain,
	},
	collision: { parse: parseCollision },
	world: { parse: parseWorld },
	model: { parse: parseModel, buildMesh: buildModel, createInstance: placeModel },
};

/**
 * The names are plain strings looked up from outside, so the type checker won't notice when one is
 * changed. Each of the four parser entries goes out whole, under a name of its own.
 */
export function installMapParser(): void {
	publish("HVBinaryReader", HVBinaryReader);
	publish("HVGNDParser", mapParsers.ground);
	publish("HVGATParser", mapParsers.collision);
	publish("HVRSWParser", mapParsers.world);
	publish("HVRSMParser", mapParsers.model);
	publish("HVMapLoader", mapLoader);
}
