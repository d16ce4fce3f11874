const BUTTONS = ['backbutton', 'menubutton', 'searchbutton', 'volumedownbutton', 'volumeupbutton'];

/** Tells of every sign that somebody holds the phone, until `signal` aborts. */
export function listenToDeviceActivity(onActivity: (event: Event) => void, signal: AbortSignal): void {
  // Before those who act on a button, so that a press can be kept from them.
  for (const type of BUTTONS) document.addEventListener(type, onActivity, { capture: true, signal });
  // Without capture, which would also hear every video element that pauses.
  for (const type of ['pause', 'resume']) document.addEventListener(type, onActivity, { signal });
}
