// The client: the host evaluates this bundle once, top to bottom.

import { installAll } from "./install-order";
import { startClient } from "./shell/entry";

installAll();
startClient();
