/** The client library of the web service. The application imports it as the namespace `KZWEB2`. */
export * from './admin';
export { loadCalls } from './admin/administer';
export { LegacyWebSocketHandler } from './channel/LegacyWebSocketHandler';
export {
  type PublicationCallback,
  SubscribeFailure,
  Subscription,
  type SubscriptionHandler,
} from './channel/Subscription';
export { CompositeSerializer, JsonSerializer } from './channel/serializers';
export { WebSocketHandler } from './channel/WebSocketHandler';
export { WebsocketConfig } from './channel/WebsocketConfig';
export * from './events';
export * from './head/archiveTypes';
export * from './head/associationTypes';
export * from './head/channelTypes';
export { config } from './head/config';
export { credStatus } from './head/credStatus';
export * from './head/deviceTypes';
export { errors } from './head/errors';
export * from './head/eventTypes';
export * from './head/fonts';
export * from './head/itemTypes';
export * from './head/mediaTypes';
export * from './head/metadataFlags';
export * from './head/permissionTables';
export { relayErrors } from './head/relayErrors';
export * from './head/securityIntegrationsTypes';
export * from './head/serialTypes';
export { serviceAuthTypes } from './head/serviceAuthTypes';
export * from './head/serviceConfigTypes';
export * from './head/states';
export { urls } from './head/urls';
export { Logging, LogItem, log, logger } from './Logging';
export { getMetadata } from './metadata/getMetadata';
export { metadata } from './metadata/olderShape';
export * from './permissions/UserGroup';
export * from './permissions/UserPermissions';
export { ResponseStatus } from './ResponseStatus';
export { ajax } from './request/ajax';
export type { Callback } from './request/call';
export type { FailedRequest, Request } from './request/Request';
export { type LoginCallback, Server } from './Server';
export { Service } from './Service';
export { getSearch } from './search/getSearch';
export type { RecordedInput } from './server/inputs';
export { serverLoginError } from './server/login';
export { ServerDetailInfo } from './server/ServerDetailInfo';
export * from './server/statusRecords';
export { SystemPluginInfo, SystemUsageInfo } from './server/systemInfo';
export { getTriggers } from './server/triggers';
export { ConfigUpdateStatus } from './service/configUpdateStatus';
export { ServiceCapabilites } from './service/description';
export { NetworkAddress, ServiceAddresses } from './service/ServiceAddresses';
export { ServiceAuth, type ServiceAuthInfo } from './service/ServiceAuth';
export { ServiceJpegForwardingSettings } from './service/ServiceJpegForwardingSettings';
export { ServiceVersion } from './service/ServiceVersion';
export { getViewsOfServers as getViews } from './service/views';
export * as util from './util';
export * from './video';
