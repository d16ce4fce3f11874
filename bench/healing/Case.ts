import type { DemoService } from '../../demo/DemoService';
import type { ClientName } from './clients';

/** Something that goes wrong for a while. */
export type Case = {
  client: ClientName;
  /** What goes wrong, and how. */
  name: string;
  /** Either the client starts meanwhile, or it runs and somebody opens this page. */
  moment: 'start' | { page: string };
  /**
   * Begins at once, and is over when all is well again.
   * @param wait is called once the client has met what fails, which goes on to do so until then
   */
  disturb(demo: DemoService, wait: () => Promise<unknown>): Promise<void>;
};

export const titleOf = ({ client, name, moment }: Case): string =>
  `${client}, ${moment === 'start' ? 'start' : moment.page}, ${name}`;
