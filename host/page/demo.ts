// The start switch --demo: after the log-in screen has been built a demo character walks straight past it into the
// world. No screen leads there.

const NAME = "Wanderer";

/** Runs once the client has installed its modules, before its first screen opens. */
export function enterAsDemo(): void {
	const login = globalThis.HV_LoginUI;
	const list = globalThis.HV_CharSelectUI;
	if (!login || !list) return;
	const openScreens = login.init;
	login.init = () => {
		openScreens.call(login);
		if (login.adt) login.adt.rootContainer.isVisible = false;
		globalThis.HV_AudioManager?.stopTitleBGM();
		globalThis.GameplayTest.init(globalThis.hvScene, globalThis.hvCamera, NAME);
	};
	// Whoever leaves the world without an account has no characters to choose from.
	const showCharacters = list.showScreen;
	list.showScreen = (screen, username, accountId) => {
		if (username || list.currentUsername) showCharacters.call(list, screen, username, accountId);
		else login.showScreen("login");
	};
}
