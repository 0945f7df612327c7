// The account screens in the order in which they build on each other.

import { installCharacterCreation } from "./character-creation";
import { installCharacterDeletion } from "./character-deletion";
import { installCharacterList } from "./character-list";
import { installCharacterScreens } from "./characters";
import { installLoginScreen } from "./login";
import { installRegistered } from "./registered";
import { installRegistration } from "./registration";
import { installStatsPanel } from "./stats-panel";

/**
 * The order matters: registration and the registered notice are handed the log-in screen, and the
 * last four steps the character screens, so each of those two objects must exist first. The
 * windows are built later, from LoginScreen's init.
 */
export function installAccountScreens(): void {
	const login = installLoginScreen();
	installRegistration(login);
	installRegistered(login);
	const characters = installCharacterScreens();
	installStatsPanel(characters);
	installCharacterList(characters);
	installCharacterCreation(characters);
	installCharacterDeletion(characters);
}
