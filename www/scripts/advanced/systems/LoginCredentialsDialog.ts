import type { NodeConfig } from '../core/elements';

/** Asks for the user name and password of a system. */
export class LoginCredentialsDialog {
  constructor(readonly config: NodeConfig) {}
}
