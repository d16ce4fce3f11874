export * from './AnalyticRule';
export * from './EventMonitorLink';
export * from './EventMonitorProfile';
export * from './LegacyWebSocketHandler';
export * from './PushNotification';
export {
  EventExtraInfo,
  EventItemType,
  EventType,
  RecorderEvent as Event,
} from './RecorderEvent';
export * from './SecurityIntegrationsDevice';
export * from './SecurityIntegrationsDeviceSensor';
export * from './SerialDevice';
export * from './SerialProfile';
export * from './ServerSerialSupport';
export * from './securityIntegrationsTypes';
export * from './Trigger';
export * from './WebSocketHandler';
