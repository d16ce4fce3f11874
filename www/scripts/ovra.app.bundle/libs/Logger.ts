import { RootLogger } from '@brinmoor/logger';

export { LogLevel } from '@brinmoor/logger';

/** The one logger of the application. A module holds its own: `const logger = Logger.getLogger('Groups')`. */
export const Logger = new RootLogger('Application');
