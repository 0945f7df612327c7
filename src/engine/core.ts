// The parts of the 3D engine that the client uses. Every other room takes them from here.

// Teaches meshes to be drawn many times at once.
import "@babylonjs/core/Meshes/thinInstanceMesh";

export { VertexBuffer } from "@babylonjs/core/Buffers/buffer";
export { Camera } from "@babylonjs/core/Cameras/camera";
export { FreeCamera } from "@babylonjs/core/Cameras/freeCamera";
export { AbstractEngine } from "@babylonjs/core/Engines/abstractEngine";
export { Constants } from "@babylonjs/core/Engines/constants";
export { EngineStore } from "@babylonjs/core/Engines/engineStore";
export { PointerEventTypes, type PointerInfo, type PointerInfoPre } from "@babylonjs/core/Events/pointerEvents";
export { DirectionalLight } from "@babylonjs/core/Lights/directionalLight";
export { HemisphericLight } from "@babylonjs/core/Lights/hemisphericLight";
export { DrawWrapper } from "@babylonjs/core/Materials/drawWrapper";
export { Material } from "@babylonjs/core/Materials/material";
export { StandardMaterial } from "@babylonjs/core/Materials/standardMaterial";
export { BaseTexture } from "@babylonjs/core/Materials/Textures/baseTexture";
export { DynamicTexture } from "@babylonjs/core/Materials/Textures/dynamicTexture";
export { RawTexture } from "@babylonjs/core/Materials/Textures/rawTexture";
export { Texture } from "@babylonjs/core/Materials/Textures/texture";
export { Color3, Color4 } from "@babylonjs/core/Maths/math.color";
export { Matrix, Quaternion, Vector3 } from "@babylonjs/core/Maths/math.vector";
export { AbstractMesh } from "@babylonjs/core/Meshes/abstractMesh";
export { InstancedMesh } from "@babylonjs/core/Meshes/instancedMesh";
export { Mesh } from "@babylonjs/core/Meshes/mesh";
export { VertexData } from "@babylonjs/core/Meshes/mesh.vertexData";
export { SubMesh } from "@babylonjs/core/Meshes/subMesh";
export { TransformNode } from "@babylonjs/core/Meshes/transformNode";
export { Scene } from "@babylonjs/core/scene";

import { Ray } from "@babylonjs/core/Culling/ray";

/** For a ray that is needed only within one event. */
export const aimingRay = Ray.Zero();
