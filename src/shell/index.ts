// The client: the host evaluates this bundle once, top to bottom.

import { startClient } from "./entry";
import { installAll } from "./install-order";

installAll();
startClient();
