/** What older web services answer as plain text instead of a failure record. */
export const errors = {
  servers: 'ERROR: SERVERS',
  login: 'ERROR: LOGIN',
  jsonLoginFailed: 'Login failed.',
  config: 'ERROR: CONFIG',
  triggers: 'ERROR: TRIGGERS',
  search: 'ERROR: SEARCH',
  ptz: 'ERROR: PTZ',
} as const;
