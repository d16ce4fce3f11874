/** How far a request has come, for stores that follow a single one themselves. */
export const RequestStatusTypes = {
  unknown: -1,
  notRequested: 0,
  pending: 1,
  succeeded: 2,
  failed: 3,
  timedOut: 4,
  failedPermissions: 5,
  noResults: 6,
} as const;

export type RequestStatusType = (typeof RequestStatusTypes)[keyof typeof RequestStatusTypes];
