/** What a page that embeds the older client may define. */
type HostPage = {
  /** Its own way to start a camera; only such a page gets the customisations. */
  loadCamera?: unknown;
  /** Set once the customisations are there. */
  hostcustomizations?: unknown;
  /** The address of the web service. */
  kz_URL?: string;
  wireUpHostCustomizations?: () => void;
};

/** The same. A page that has declared it by `const` has no such member. */
declare const kz_URL: string | undefined;

/** Of the script element. A second copy of the library, as of another widget, finds it there. */
const SCRIPT_ID = 'KZWEB2HostCustomisations';

/** Milliseconds until the script is asked for again when the web service hasn't sent it. */
const RETRY_PAUSE = 10_000;

/** Loads the script that fits the older client into the page around it, and starts it. */
export function loadHostCustomisations(): void {
  const page: Window & HostPage = window;
  if (typeof page.loadCamera !== 'function' || page.hostcustomizations !== undefined) return;
  if (document.getElementById(SCRIPT_ID)) return;
  if (typeof kz_URL === 'string') page.kz_URL = kz_URL; // the script looks for it there
  const script = document.createElement('script');
  script.id = SCRIPT_ID;
  const folder = (page.kz_URL ?? '').replace(/[^/]$/, '$&/');
  script.src = `${folder}hostcustomizations.js`;
  const tryLater = () => {
    script.remove();
    setTimeout(loadHostCustomisations, RETRY_PAUSE);
  };
  const start = () => {
    if (page.hostcustomizations === undefined)
      tryLater(); // a proxy has sent a page of its own, or half of the script
    else page.wireUpHostCustomizations?.();
  };
  script.addEventListener('load', start, { once: true });
  script.addEventListener('error', tryLater);
  document.body.append(script);
}

loadHostCustomisations();
