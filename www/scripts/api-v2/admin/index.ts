export * from './ArchiveTarget';
export * from './DeviceConfig';
export * from './ServerConfig';
export * from './ServiceConfig';
export * from './ServiceHealth';
export * from './SystemConfig';
export * from './User';
