import { learnPlace } from '../../../api-v2/camera/learnPlace';
import { Camera } from '../../../api-v2/video/Camera';
import { subscribe } from '../../core/bus';
import { isView } from '../../items/isView';
import { isPlayerShown } from './panels';

/**
 * The digital-PTZ views through which the user looks at what was searched. Each comes back with its camera, until the user has
 * closed it.
 */
export class SearchViews {
  /** By their cameras, which are other ones for another user. */
  readonly #views = new Map<Camera, Camera>();

  constructor() {
    subscribe('panelAttachedItem', (_panel, item) => {
      if (isPlayerShown() && item instanceof Camera && isView(item)) this.#views.set(item.sourceCamera, item);
    });
    subscribe('panelDigitalPtzDestroyed', (_panel, camera) => {
      if (isPlayerShown()) this.#views.delete(camera.sourceCamera);
    });
  }

  /** Gives the view through which a camera is shown or, where there is none, the camera itself. */
  find = (camera: Camera): Camera => this.#views.get(camera.sourceCamera) ?? camera;

  /**
   * To be called before their search is replaced, which ends them on the web service. Resolves when that may happen, since it is
   * known what they are to show for the next one: the user may have moved them just before.
   */
  async learn(): Promise<void> {
    await Promise.all([...this.#views.values()].map(learnPlace));
  }
}
