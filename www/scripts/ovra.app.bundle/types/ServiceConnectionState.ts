/** How a web service is doing. Derived whenever somebody asks, and never stored. */
export const ServiceConnectionState = {
  disabled: 'disabled',
  /** Its recorders are known; each has a state of its own. */
  connected: 'connected',
  error: 'error',
  /** It wants a log-in of its own, and the user has yet to enter one. */
  requiresAuth: 'requiresAuth',
  connecting: 'connecting',
} as const;

export type ServiceConnectionStateType = (typeof ServiceConnectionState)[keyof typeof ServiceConnectionState];
