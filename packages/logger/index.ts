export { Logger } from './Logger';
export { LogLevel } from './LogLevel';
export { type LogRecord, LogRecords } from './LogRecords';
export { RootLogger } from './RootLogger';
