import type { Device } from './Device';
import { type Configuration, NOTHING, readConfiguration, type Site } from './Site';
import { button, enterAddress, logIn, OPERATOR } from './user';

/** One way through the application, which a user is about to go. */
export type Journey = {
  /** Where it leads. */
  site: Site;
  begin(): Promise<void>;
  /** Does what the page asks for now, if anything; also once more, after the page has said that it has failed. */
  goOn(): Promise<void>;
  /** Whether the page has told the user that it is done. From then on, it must not be lost. */
  isConfirmed(): Promise<boolean>;
  /** What should be stored at its end, for what the user has seen. */
  getOutcome(): Promise<Configuration>;
  /** What is stored at its beginning, and where the device is connected to then. */
  origin: { configuration: Configuration; site?: Site };
};

export const starting = (device: Device, site: Site): Journey => ({
  site,
  origin: { configuration: site.asUsed(), site },
  begin: () => device.load(),
  goOn: async () => undefined,
  isConfirmed: async () => true,
  getOutcome: async () => site.asUsed(),
});

export const adding = (device: Device, site: Site): Journey => ({
  site,
  origin: { configuration: NOTHING },
  begin: () => enterAddress(device.page, site.address),
  async goOn() {
    if (await button(device.page, 'NEXT').isVisible()) await enterAddress(device.page, site.address);
    if (await button(device.page, 'LOGIN').isVisible()) await logIn(device.page, OPERATOR);
  },
  isConfirmed: () => button(device.page, 'Menu').isVisible(),
  async getOutcome() {
    const { services, liveView } = await readConfiguration(device);
    const { slug = '', name } = services[0] ?? {}; // a dead spot may cost it the name, and nothing else
    // The user ends on the list of recorders, but after a reload on the live page.
    return liveView ? site.asUsed(slug, name) : site.asAdded(slug, name);
  },
});

export const restoring = (device: Device, site: Site, from?: Site): Journey => ({
  site,
  origin: { configuration: from?.asUsed() ?? NOTHING, site: from },
  async begin() {
    await device.open(site.toBackup());
    await device.page.getByLabel('Passphrase', { exact: true }).fill(OPERATOR.password);
    await button(device.page, 'Restore').click();
  },
  goOn: async () => undefined,
  isConfirmed: () => device.page.getByText('Restore Configuration').isHidden(),
  getOutcome: async () => site.asUsed(),
});
