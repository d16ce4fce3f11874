/** The ids of the panel groups. */
export const PanelGroupTypes = {
  /** The panels of the live page. */
  live: 'live',
} as const;
