/** Who may log in to the demo web service, and to its recorders. */
export const operator = { username: 'operator', password: 'pä ss&1' };

// The settings of a web service that log the operator in: to the web service itself, and to every recorder.
export const auth = { ...operator, enabled: true };
export const serverDefaults = { ...operator, useCredentials: true, enableAllServers: true };
