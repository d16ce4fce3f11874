export { Logger } from './Logger';
export { LogLevel } from './LogLevel';
export { RootLogger } from './RootLogger';
