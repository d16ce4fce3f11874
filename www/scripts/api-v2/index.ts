/** The client library of the web service. The application imports it as the namespace `KZWEB2`. */
export * from './admin';
export * from './events';
export { config } from './head/config';
export { errors } from './head/errors';
export * from './head/fonts';
export * from './head/permissionTables';
export { urls } from './head/urls';
export { Logging, LogItem, log, logger } from './Logging';
export { ResponseStatus } from './ResponseStatus';
export { ajax } from './request/ajax';
export type { Callback } from './request/call';
export type { FailedRequest, Request } from './request/Request';
export { type LoginCallback, Server } from './Server';
export { Service } from './Service';
export * from './server/statusRecords';
export * as util from './util';
export * from './video';
