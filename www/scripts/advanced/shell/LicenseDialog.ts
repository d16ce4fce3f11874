import type { NodeConfig } from '../core/elements';

/** Shows the notices about the open-source libraries in the client, which the web service keeps. */
export class LicenseDialog {
  constructor(readonly config: NodeConfig) {}
}
