const BUTTONS = ['backbutton', 'menubutton', 'searchbutton', 'volumedownbutton', 'volumeupbutton'];

const OUTSIDE_ACTIVITY = 'outsideactivity';

/** Tells of every sign that somebody holds the phone, until `signal` aborts. */
export function listenToDeviceActivity(onActivity: (event: Event) => void, signal: AbortSignal): void {
  // Before those who act on a button, so that a press can be kept from them.
  for (const type of BUTTONS) document.addEventListener(type, onActivity, { capture: true, signal });
  // Without capture, which would also hear every video element that pauses.
  for (const type of ['pause', 'resume', OUTSIDE_ACTIVITY]) {
    document.addEventListener(type, onActivity, { signal });
  }
}

/**
 * For what somebody wants to see here without having touched the page: they have tapped a notification of the phone, or
 * have sent a view from elsewhere.
 */
export function noteOutsideActivity(): void {
  document.dispatchEvent(new Event(OUTSIDE_ACTIVITY));
}
