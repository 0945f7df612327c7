// The light in which the whole world lies: a late afternoon under a clear sky.

import { Color3, Color4, DirectionalLight, HemisphericLight, type Scene, Vector3 } from "../engine/core";

export function lightAfternoon(scene: Scene, skyName: string, sunName: string): void {
	scene.clearColor = new Color4(0.52, 0.72, 0.92, 1);
	if (scene.getLightByName(sunName)) return;
	const sky = new HemisphericLight(skyName, new Vector3(0.2, 1, 0.2), scene);
	sky.diffuse = new Color3(1, 0.98, 0.92);
	sky.groundColor = new Color3(0.55, 0.55, 0.5);
	const sun = new DirectionalLight(sunName, new Vector3(-0.5, -1, 0.5), scene);
	sun.diffuse = new Color3(1, 0.95, 0.85);
	sun.intensity = 0.6;
}
