/** What kind of item belongs with a camera; `securityIntegrations` is a sensor of a security device. */
export const associationType = {
  none: 0,
  recordVideo: 1,
  videoOutput: 2,
  audioInput: 3,
  audioOutput: 4,
  serialPort: 5,
  inputTrigger: 6,
  outputTrigger: 7,
  softTrigger: 8,
  analytics: 9,
  securityIntegrations: 10,
  digitalPtz: 11,
  replay: 12,
  autoExport: 13,
  autoFocus: 14,
  suspectTracking: 15,
} as const;

/** What the `extra` of a `digitalPtz` item stands for. Only pages of other products ask. */
export const associationPtzType = {
  mechanicalPreset: 0,
  digitalPreset: 1,
  listMechanicalPresets: 2,
  listDigitalPresets: 3,
  toggleDigitalPtz: 4,
} as const;

export const associationLabel = { unknown: -1, none: 0, customFont: 1 } as const;

/** When a camera's items are shown over its picture, and where. */
export const overlayStyle = { unknown: -1, persistent: 0, hover: 1 } as const;
export const overlayPosition = { unknown: -1, none: 0, right: 1, left: 2, top: 3, bottom: 4 } as const;
