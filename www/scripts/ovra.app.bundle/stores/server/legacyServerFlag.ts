/**
 * Versions up to 7.4 stood this in the place of a recorder's address to say that all recorders of a web service
 * are in use: `<slug>/enable-all-servers/` is such a key.
 */
export const LEGACY_ENABLE_ALL_SERVERS_ADDRESS_FLAG = 'enable-all-servers';
