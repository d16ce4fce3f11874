const BUTTONS = ['backbutton', 'menubutton', 'searchbutton', 'volumedownbutton', 'volumeupbutton'];

const OPENED_NOTIFICATION = 'notificationopened';

/** Tells of every sign that somebody holds the phone, until `signal` aborts. */
export function listenToDeviceActivity(onActivity: (event: Event) => void, signal: AbortSignal): void {
  // Before those who act on a button, so that a press can be kept from them.
  for (const type of BUTTONS) document.addEventListener(type, onActivity, { capture: true, signal });
  // Without capture, which would also hear every video element that pauses.
  for (const type of ['pause', 'resume', OPENED_NOTIFICATION]) {
    document.addEventListener(type, onActivity, { signal });
  }
}

/** The page itself never hears of a tap on a notification of the phone. */
export function noteOpenedNotification(): void {
  document.dispatchEvent(new Event(OPENED_NOTIFICATION));
}
