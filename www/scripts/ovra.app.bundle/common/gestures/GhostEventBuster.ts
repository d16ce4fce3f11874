import { DeviceTypes } from '../../libs/device/DeviceTypes';
import { DeviceUtils } from '../../libs/device/DeviceUtils';

type WatchedPoint = { readonly x: number; readonly y: number; readonly timer: number };

/**
 * Swallows the mouse events and the click that a web view makes up after a touch: a tap that changes the screen must
 * not also click what is drawn under the finger next.
 */
export class GhostEventBuster {
  /** Half the side of the square around a tap, in pixels. */
  readonly detectionRadius = 25;
  /** Milliseconds. Short, since iOS loses a quick second tap inside it. */
  readonly detectionDuration = 400;
  coordinates: readonly WatchedPoint[] = [];

  constructor() {
    for (const type of ['mousedown', 'mouseup', 'click']) {
      window.addEventListener(type, this.onPotentialGhostClick, true);
    }
  }

  /** Watches the place of a tap for a short while. */
  addCoordinate(x: number, y: number): void {
    if (DeviceUtils.getDeviceType() === DeviceTypes.iOS) this.#listenToTouches();
    const timer = window.setTimeout(() => this.removeCoordinate(x, y), this.detectionDuration);
    this.coordinates = [...this.coordinates, { x, y, timer }];
  }

  removeCoordinate(x: number, y: number): void {
    this.coordinates = this.coordinates.filter((point) => point.x !== x || point.y !== y);
  }

  onPotentialGhostClick = (event: Event): void => {
    if (this.coordinates.length === 0) return;
    const { x, y } = positionOf(event);
    const isNear = (point: WatchedPoint) =>
      Math.abs(x - point.x) <= this.detectionRadius && Math.abs(y - point.y) <= this.detectionRadius;

    const near = this.coordinates.filter(isNear);
    this.coordinates = near;
    if (near.length === 0) return;
    event.stopImmediatePropagation();
    event.preventDefault();
    if (event.type !== 'click') return;
    for (const { timer } of near) clearTimeout(timer);
    this.coordinates = [];
  };

  /** Only there, because listening to every touch makes scrolling wait. Listening again changes nothing. */
  #listenToTouches() {
    for (const type of ['touchstart', 'touchend']) {
      window.addEventListener(type, this.onPotentialGhostClick, { capture: true, passive: false });
    }
  }
}

/** Some web views leave out the place in the window, and touches have one for each finger. */
function positionOf(event: Event): { x: number; y: number } {
  const place = 'changedTouches' in event ? (event as TouchEvent).changedTouches[0] : (event as MouseEvent);
  return { x: place?.clientX || place?.pageX || 0, y: place?.clientY || place?.pageY || 0 };
}

/** The one that all gestures share. */
export const eventBuster = new GhostEventBuster();
