// How the browser is started wherever nobody sits before it.

/**
 * It draws worlds on the processor. Putting its pages together there as well would take ten times as much of it, so that is
 * done the old way.
 */
export const BROWSER = [
	"--use-angle=swiftshader",
	"--enable-unsafe-swiftshader",
	"--ignore-gpu-blocklist",
	"--disable-gpu-compositing",
];
