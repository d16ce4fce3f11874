/**
 * What the application's shell calls although it is itself built on the shell, so that neither can import the
 * other. Each puts itself here when it loads, and is looked up at the moment of the call.
 */
export const lateBound: {
  AudioCaptureController?: { reset(): void };
  AudioPlaybackController?: { stop(): void };
  TourStore?: { getActiveTour(panelGroupId: string): unknown };
} = {};
