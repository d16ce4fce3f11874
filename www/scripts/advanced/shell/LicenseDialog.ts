import { subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { loadLate } from '../kit/loadLate';

/** Shows the notices about what the client is made of. What that needs is loaded when it is first asked for. */
export class LicenseDialog {
  constructor({ node = 'licenses' }: NodeConfig = {}) {
    subscribe('displayLicenseDialog', async () => {
      const loaded = await loadLate(() => import('./openNotices'));
      void loaded?.openNotices(elementOf(node));
    });
  }
}
