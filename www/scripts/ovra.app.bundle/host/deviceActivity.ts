import { listenToPhone } from './listenToPhone';

/** Not those for the volume: whoever listens to them takes them from the phone. */
const BUTTONS = ['backbutton', 'menubutton', 'searchbutton'];

/** Others may cause it while nobody is at the device. */
export const OUTSIDE_ACTIVITY = 'outsideactivity';

/** Tells of every sign that somebody holds the phone, until `signal` aborts. */
export function listenToDeviceActivity(onActivity: (event: Event) => void, signal: AbortSignal): void {
  // Before those who act on a button, so that a press can be kept from them.
  for (const type of BUTTONS) listenToPhone(type, onActivity, { capture: true, signal });
  for (const type of ['pause', 'resume']) listenToPhone(type, onActivity, { signal });
  document.addEventListener(OUTSIDE_ACTIVITY, onActivity, { signal });
}

/**
 * For what somebody wants to see here without having touched the page: they have tapped a notification of the phone, or
 * have sent a view from elsewhere.
 */
export function noteOutsideActivity(): void {
  document.dispatchEvent(new Event(OUTSIDE_ACTIVITY));
}
