import type { Device, Release } from './Device';

/** Happens while the application waits for a step, and is over when the promise settles. */
export type Disturbance = (device: Device, release: Release) => Promise<void>;

export const DISTURBANCES = {
  'a reload': (device) => device.load(),

  async 'an end behind a pause'(device) {
    await device.announce('pause');
    await device.load();
  },

  async 'a pause that ends the connection'(device, release) {
    await device.announce('pause');
    release(false);
    await device.runOutOfRequests();
    await device.announce('resume');
  },

  async 'a pause that is over before the answer'(device, release) {
    await device.announce('pause');
    await device.announce('resume');
    await device.runOutOfRequests();
    release(true);
  },

  async 'a dead spot'(device, release) {
    await device.setOnline(false);
    release(false);
    await device.runOutOfRequests();
    await device.setOnline(true);
  },

  async 'a dead spot of which nobody tells'(device, release) {
    await device.setOnline(false, false);
    release(false);
    await device.runOutOfRequests();
    await device.setOnline(true, false);
  },

  // The application hears of the new network before it hears what the old one has done to its request.
  async 'a change of network'(device, release) {
    await device.setOnline(false);
    await device.setOnline(true);
    await device.runOutOfRequests();
    release(false);
  },
} satisfies Record<string, Disturbance>;

/** After these, the application starts anew: what it hasn't confirmed may be undone. */
export const ENDS: readonly Disturbance[] = [DISTURBANCES['a reload'], DISTURBANCES['an end behind a pause']];
