/** The pages that browsers get. */
export type PageSteering = {
  /**
   * Serves the pages and their files from another folder than that of the build, or from a development server's address:
   * then the modules come from there, and the pages' own markup from `www/`.
   */
  setWebRoot(place?: string): void;
  /** Sets what the browser client starts with, such as `{ 'quickReplay.newTab': '1' }`. */
  setPageDefaults(defaults: Record<string, string>): void;
};
