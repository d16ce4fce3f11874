/** The region of interest: a part of a panel, bars included, that is enlarged to the whole panel. */
export type ROI = {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
};

/** The width and the height of the whole panel, whatever its shape. */
export const ROI_SCALING_MAX = 10_000;

/** The smallest side that zooming may reach: tenfold. */
export const ROI_SCALING_MIN = 1000;

export const WHOLE_PANEL: ROI = { left: 0, top: 0, width: ROI_SCALING_MAX, height: ROI_SCALING_MAX };
