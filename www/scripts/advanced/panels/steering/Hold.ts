import { ptzDirections } from '../../../api-v2/head/mediaTypes';
import type { Camera } from '../../../api-v2/video/Camera';
import { publish, subscribe } from '../../core/bus';
import type { PanelIndex } from '../../core/messages';
import { cameraMoves } from '../../systems/cameraMoves';
import { beginGesture } from './beginGesture';
import { canMove, forgetRoom } from './canMove';
import { showRest } from './showRest';

/**
 * A hand on a camera: that of a press, a key or the wheel, on a panel or in the drawer. However it lets go, the camera that it
 * has moved stops.
 */
export class Hold {
  readonly #panel: PanelIndex;
  readonly #camera: Camera;
  readonly #gesture: AbortController;
  #isToStop = false;

  constructor(panel: PanelIndex, camera: Camera) {
    this.#panel = panel;
    this.#camera = camera;
    this.#gesture = beginGesture(panel);
    this.signal.addEventListener('abort', () => this.#stop(), { once: true });
    // Where the session ends in the middle of a move, the camera stops, and doesn't go on. One that has yet to set off waits.
    const isLost = (id: string) => id === camera.server.id && cameraMoves.isMoving(camera);
    subscribe('serverLoaded', (id) => isLost(id) && this.end(), this.signal);
    subscribe('digitalPtzLost', (view) => view === camera && this.end(), this.signal);
  }

  /** Is aborted when the hand has let go. */
  get signal(): AbortSignal {
    return this.#gesture.signal;
  }

  /** Moves the camera, unless the hand has let go or the camera can go no further there. */
  async moveIfPossible(direction: string): Promise<void> {
    if (await canMove(this.#camera, direction)) this.move(direction);
  }

  /** Moves the camera until the hand lets go. */
  move(direction: string): void {
    if (this.signal.aborted) return;
    this.#isToStop = true;
    cameraMoves.move(this.#camera, direction);
    publish('panelPtzActionPerformed', this.#panel, direction);
  }

  /** The press has ended as presses do. That stops the camera also where something else moves it, such as a preset. */
  release(): void {
    this.#isToStop = true;
    this.end();
  }

  end(): void {
    this.#gesture.abort();
  }

  #stop(): void {
    if (!this.#isToStop) return;
    cameraMoves.move(this.#camera, ptzDirections.none);
    showRest(this.#panel, this.#camera);
    forgetRoom();
  }
}
