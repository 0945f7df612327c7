// The client is built once for all players of the tests.

import { buildClient } from "../host/build";

export default buildClient;
