/** What a frame says, as the state by which the style sheet colours it. */
export const FrameBorderColors = {
  motion: 'border-motion',
  loss: 'border-loss',
  alarm: 'border-alarm',
  freeRun: 'border-freerun',
  eventMonitor: 'border-eventmonitor',
} as const;
export type FrameBorderColor = (typeof FrameBorderColors)[keyof typeof FrameBorderColors];

/** The same colours by name, for what is drawn without a style sheet. */
export const PanelColorDefaultTypes = {
  motion: '#0062d7',
  loss: '#a00000',
  alarm: '#b21700',
  freeRun: '#096e13',
  eventMonitor: '#d77a00',
  none: '',
} as const;
