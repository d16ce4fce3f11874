/** How far something has come that was sent to a display. */
export const VideoPushMessageStatuses = {
  unknown: 0,
  /** The web service has yet to take it. */
  pending: 1,
  /** The web service has it, and the display has yet to fetch it. */
  transmitting: 2,
  sent: 3,
  failed: 4,
  timeout: 5,
} as const;

export type VideoPushMessageStatus = (typeof VideoPushMessageStatuses)[keyof typeof VideoPushMessageStatuses];
