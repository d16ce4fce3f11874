/** Shows one picture of the web service, and loads it again every few seconds. */

declare global {
  interface Window {
    /** The address of the picture, which has a query already. */
    u: string;
    /** Seconds until it is loaded again; 0 for never. */
    r: number;
    /** Set by a page that loads the picture anew by itself. */
    hasOnLoad: boolean;
    BodyLoad(): void;
    ImageLoad(): void;
    getDOMElementById(id: string): HTMLElement | null;
    isDefined(feature: unknown): boolean;
  }
}

const later = () => setTimeout(() => window.ImageLoad(), window.r * 1000);

Object.assign(window, {
  hasOnLoad: false,

  BodyLoad() {
    if (window.r > 0) later();
  },

  ImageLoad() {
    const image = window.getDOMElementById('Image');
    if (image instanceof HTMLImageElement) image.src = `${window.u};${Date.now()}`;
    if (!window.hasOnLoad && window.r > 0) later();
  },

  getDOMElementById: (id: string) => document.getElementById(id),

  isDefined: (feature: unknown) => feature !== undefined && feature !== null,
});

export {};
