import type { NodeConfig } from '../core/elements';

/** Leads to the Tessaly Manager, and out of its log-in, where the web service stands behind one. */
export class AuthButton {
  constructor(readonly config: NodeConfig) {}
}
