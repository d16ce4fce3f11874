/** Tells whether the window is narrower than a tablet, as the style sheets have it. */
export const narrowWindow = matchMedia('(max-width: 700px)');
