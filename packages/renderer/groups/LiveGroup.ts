import { Group } from './Group';

/** Live video: its time is the present, and all it can do is stop. */
export class LiveGroup extends Group {
  readonly kind = 'live';
  readonly position = 0;
  speed = 1;

  now(): number {
    return Date.now();
  }

  setSpeed(speed: number): void {
    this.speed = speed > 0 ? 1 : 0;
    this.tellMembers();
  }
}
