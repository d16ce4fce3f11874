/** Where an older web service steers a recorder's search. A test of the client library holds them equal to its own. */
export const searchPaths = { speed: 'playspeed.web', step: 'step.web', time: 'time.web' } as const;
