/** How far a call to a web service, a recorder or a device has come. */
export const APIFetchState = {
  started: 'started',
  success: 'success',
  error: 'error',
} as const;

export type APIFetchStateType = (typeof APIFetchState)[keyof typeof APIFetchState];
