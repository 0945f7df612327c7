// The start switch --demo: after the log-in screen has been built a demo character walks straight past it into the
// world. No screen leads there.

const NAME = "Wanderer";

/** Runs once the client has installed its modules, before its first screen opens. */
export function enterAsDemo(): void {
	const login = globalThis.HV_LoginUI;
	if (!login) return;
	const openScreens = login.init;
	login.init = () => {
		openScreens.call(login);
		if (login.adt) login.adt.rootContainer.isVisible = false;
		globalThis.HV_AudioManager?.stopTitleBGM();
		globalThis.GameplayTest.init(globalThis.hvScene, globalThis.hvCamera, NAME);
	};
}
