import type { DemoService } from '../../demo/DemoService';
import type { ClientName } from './clients';

/** What happens to a client, and when. */
export type Titled = {
  client: ClientName;
  name: string;
  /** Either the client starts meanwhile, or it runs and has this page open. */
  moment: 'start' | { page: string };
};

/** Something that goes wrong for a while. On a page that is not the first, it does so as somebody opens that. */
export type Case = Titled & {
  /**
   * Begins at once, and is over when all is well again.
   * @param wait is called once the client has met what fails, which goes on to do so until then
   */
  disturb(demo: DemoService, wait: () => Promise<unknown>): Promise<void>;
};

export const titleOf = ({ client, name, moment }: Titled): string =>
  `${client}, ${moment === 'start' ? 'start' : moment.page}, ${name}`;
