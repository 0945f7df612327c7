// Models in the scene: each file is built once as a hidden template, and every copy shares its shape and materials.

import type { AssetNames, ListedFiles } from "../data/asset-names";
import { shippedAssets, textureAddress } from "../data/asset-names";
import {
	AbstractMesh,
	Color3,
	Material,
	type Mesh,
	Quaternion,
	type Scene,
	StandardMaterial,
	TransformNode,
	Vector3,
} from "../engine/core";
import { largeTexture } from "../engine/large-texture";
import { drawInBlocks, meshOf } from "./geometry";
import type { ModelData } from "./model-file";

/** The root of a template. It is never drawn itself. */
export interface ModelTemplate extends TransformNode {
	metadata: { childMeshes: Mesh[]; rsmData: ModelData };
}

/** Materials by texture name, shared by all models that are built with it. Its owner disposes them. */
export type MaterialCache = Record<string, StandardMaterial>;

/** A texture whose name holds this is see-through, such as glass, water and shade. */
const SEE_THROUGH = "dong-d-3";

export function buildModel(
	scene: Scene,
	model: ModelData,
	modelName: string,
	materials: MaterialCache,
	content?: ListedFiles,
): ModelTemplate {
	const root = new TransformNode(`rsm_${modelName}`, scene) as ModelTemplate;
	root.setEnabled(false);
	const childMeshes = model.submeshes.map((part, index) => {
		const mesh = meshOf(`rsm_${modelName}_sub_${index}`, part, scene, MODEL_UNITS);
		mesh.setEnabled(false);
		mesh.isVisible = false;
		if (!Object.hasOwn(materials, part.textureName))
			materials[part.textureName] = materialOf(scene, part.textureName, shippedAssets, content);
		mesh.material = materials[part.textureName]!;
		mesh.parent = root;
		mesh.isPickable = false;
		return mesh;
	});
	root.metadata = { childMeshes, rsmData: model };
	return root;
}

function materialOf(scene: Scene, name: string, assets: AssetNames, content?: ListedFiles): StandardMaterial {
	const material = new StandardMaterial(`rsm_mat_${name}`, scene);
	material.backFaceCulling = false;
	const address = textureAddress(name, assets, content);
	if (!address) {
		material.diffuseColor = new Color3(0.5, 0.6, 0.4);
		return material;
	}
	const file = address.slice(address.lastIndexOf("/") + 1);
	try {
		const texture = largeTexture(address, scene);
		texture.hasAlpha = true;
		material.diffuseTexture = texture;
		material.useAlphaFromDiffuseTexture = true;
		material.alphaCutOff = 0.5;
		if (name.includes(SEE_THROUGH) || file.includes(SEE_THROUGH)) {
			material.transparencyMode = Material.MATERIAL_ALPHABLEND;
			material.alpha = 0.82;
			material.specularColor = new Color3(0.9, 0.95, 1);
			material.specularPower = 32;
		} else {
			material.transparencyMode = Material.MATERIAL_ALPHATEST;
			material.forceDepthWrite = true;
			material.specularColor = new Color3(0.04, 0.04, 0.04);
		}
	} catch (error) {
		console.warn("[HV_MAP_LOADER] Texture load exception:", file, error);
		material.diffuseColor = new Color3(0.6, 0.6, 0.6);
	}
	material.freeze();
	return material;
}

/** Models are drawn at a fifth of their size. */
const MODEL_UNITS = 5;

const inRadians = (degrees: number): number => (degrees * Math.PI) / 180;

/**
 * Places a copy of a template; angles are degrees, about the upright axis first, then x, then z. Copies of one model are
 * drawn at once, for which the engine lists them anew in every frame; the `only` copy does without.
 */
export function placeModel(
	template: ModelTemplate,
	name: string,
	position: readonly number[],
	rotation: readonly number[] | undefined | null,
	scale: readonly number[] | undefined | null,
	scene: Scene,
	only = false,
): TransformNode {
	const node = new TransformNode(name, scene);
	node.position.fromArray(position as number[]);
	if (rotation) {
		const about = (axis: Vector3, degrees: number) => Quaternion.RotationAxis(axis, inRadians(degrees));
		node.rotationQuaternion = about(Vector3.Right(), rotation[0]!).multiply(about(Vector3.Up(), rotation[1]!));
		node.rotationQuaternion = about(Vector3.Forward(), rotation[2]!).multiply(node.rotationQuaternion);
	}
	if (scale) node.scaling.fromArray(scale as number[]);
	template.metadata.childMeshes.forEach((mesh, index) => {
		const partName = `${name}_part_${index}`;
		const part: AbstractMesh = only ? mesh.clone(partName) : mesh.createInstance(partName);
		if (only) drawInBlocks(part as Mesh);
		part.setEnabled(true);
		part.isVisible = true;
		part.isPickable = false;
		if (!only) part.cullingStrategy = AbstractMesh.CULLINGSTRATEGY_BOUNDINGSPHERE_ONLY;
		else part.cullingStrategy = AbstractMesh.CULLINGSTRATEGY_STANDARD;
		part.parent = node;
	});
	return node;
}
