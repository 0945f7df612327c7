// Simple meshes.

export { CreateBox } from "@babylonjs/core/Meshes/Builders/boxBuilder";
export { CreateCylinder } from "@babylonjs/core/Meshes/Builders/cylinderBuilder";
export { CreateDisc } from "@babylonjs/core/Meshes/Builders/discBuilder";
export { CreateGround } from "@babylonjs/core/Meshes/Builders/groundBuilder";
export { CreatePlane } from "@babylonjs/core/Meshes/Builders/planeBuilder";
