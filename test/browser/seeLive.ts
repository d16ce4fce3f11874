import FrameActions from '../../www/scripts/ovra.app.bundle/actions/FrameActions';
import type { Camera } from '../../www/scripts/ovra.app.bundle/types/Camera';

/** Tells the stores of a live picture from a recorder whose clock is ahead by so many milliseconds. */
export function seeLive(item: Camera, lead: number, tellsClock = true): void {
  const frame = { width: 1, height: 1, drawOn() {}, moveTo() {} };
  FrameActions.setFrame({ id: 'live', slot: 0, item, frame, time: new Date(Date.now() + lead), tellsClock });
}
