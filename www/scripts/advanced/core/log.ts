import { RootLogger } from '@brinmoor/logger';

/** The one logger of the browser client. A module holds its own: `const logger = Logger.getLogger('Address')`. */
export const Logger = new RootLogger('Browser client', { storage: 'advancedLog' });
