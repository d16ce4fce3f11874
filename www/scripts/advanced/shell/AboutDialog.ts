import { subscribe } from '../core/bus';
import { elementOf, type NodeConfig } from '../core/elements';
import { loadLate } from '../kit/loadLate';
import type { AboutBox } from './AboutBox';

/** Says which client this is, and leads to the notices about what it is made of. It is loaded when it is first asked for. */
export class AboutDialog {
  constructor({ node = 'about' }: NodeConfig = {}) {
    let box: AboutBox | undefined;
    subscribe('displayAboutDialog', async () => {
      const loaded = await loadLate(() => import('./AboutBox'));
      box ??= loaded && new loaded.AboutBox(elementOf(node));
      box?.open();
    });
  }
}
