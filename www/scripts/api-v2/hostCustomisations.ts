/** What a page that embeds the older client may define. */
type HostPage = {
  /** Its own way to start a camera; only such a page gets the customisations. */
  loadCamera?: unknown;
  /** Set once the customisations are there. */
  hostcustomizations?: unknown;
  /** The address of the web service, up to the names of its scripts. */
  kz_URL?: string;
  wireUpHostCustomizations?: () => void;
};

/** Loads the script that fits the older client into the page around it, and starts it. */
export function loadHostCustomisations(): void {
  const page: Window & HostPage = window;
  if (typeof page.loadCamera !== 'function' || page.hostcustomizations !== undefined) return;
  const script = document.createElement('script');
  script.src = `${page.kz_URL ?? ''}hostcustomizations.js`;
  script.addEventListener('load', () => page.wireUpHostCustomizations?.(), { once: true });
  document.body.append(script);
}

loadHostCustomisations();
