import { hurry } from '@brinmoor/chain';
import { endingWith } from '@brinmoor/renderer/endingWith';
import { frameIntervalOf, PATIENCE, Watchdog } from '@brinmoor/renderer/parts';
import { watchLoss } from '@brinmoor/renderer/watchLoss';
import { StatusCameraItem } from '../../../api-v2/server/statusRecords';
import type { Camera } from '../../../api-v2/video/Camera';
import type { Search } from '../../../api-v2/video/Search';
import { publish, subscribe } from '../../core/bus';
import { mode, playState, searchMode } from '../../core/types';
import { hasVideo } from '../../items/hasVideo';
import { isListed } from '../../items/isListed';
import { isMade } from '../../items/isView';
import { state } from '../../state/state';
import { type Rectangle, type Size, trueShape } from '../letterbox';
import { PanelMetadataManager } from '../PanelMetadataManager';
import type { ShownItem, ShownItemConfig } from '../ShownItem';
import { Attempts } from './Attempts';
import { PictureTrouble } from './PictureTrouble';
import { Surface } from './Surface';

/** Where frames come from: the camera as it is now, or the search that the panels play. */
export type VideoSource = 'live' | Search;

/** The item that has shown a frame last, and when. */
let latest: { readonly item: VideoItem; readonly time: number } | undefined;

/**
 * Shows the video of one camera, and never a picture that is something else than it seems: it follows the mode and the search,
 * and tells when a picture is old. Those who derive from it only bring the frames.
 */
export abstract class VideoItem implements ShownItem {
  protected readonly config: ShownItemConfig<Camera>;
  readonly #surface: Surface;
  readonly #trouble: PictureTrouble;
  readonly #metadata: PanelMetadataManager;
  /** Ends with the item. */
  readonly #life = new AbortController();
  #size: Size = { width: 0, height: 0 };
  #isStopped = false;
  #source: VideoSource | undefined;
  readonly #attempts = new Attempts();
  #watchdog: Watchdog | undefined;
  #hasPicture = false;

  constructor(config: ShownItemConfig<Camera>) {
    this.config = config;
    const { index, item, canvas } = config;
    this.#surface = new Surface(canvas);
    this.#trouble = new PictureTrouble(canvas, index);
    this.#metadata = new PanelMetadataManager({
      index,
      item,
      onStart: () => this.#end(),
      showStill: (picture) => this.#present(picture, this.shapeOf(picture)),
      explain: (trouble) => {
        if (trouble === this.#trouble.kind) return;
        if (trouble === 'empty') this.#clear();
        this.#trouble.tell(trouble);
      },
    });
    this.signal.addEventListener(
      'abort',
      watchLoss(canvas, () => this.#metadata.replaceLost()),
    );
    this.#followMessages();
  }

  /** Begins to bring frames of a source, until the signal aborts. To reject is to say that none can be had. */
  protected abstract play(source: VideoSource, signal: AbortSignal): Promise<void>;

  /** Whether everything is known that `play` needs; when that changes, `update` is due. */
  protected isReady(): boolean {
    return true;
  }

  /** The user has paused or continued the search that is shown. */
  protected onPlayState(): void {}

  /** The room for the picture, in pixels of the page. */
  protected get size(): Size {
    return this.#size;
  }

  protected get hasPicture(): boolean {
    return this.#hasPicture;
  }

  protected get signal(): AbortSignal {
    return this.#life.signal;
  }

  /** Recordings outlast the video of a camera, but not the camera. Previews hear of no status, so they always try. */
  get #isLost(): boolean {
    const { index, item } = this.config;
    return typeof index === 'number' && !(isListed(item) && (this.#source !== 'live' || hasVideo(item)));
  }

  item(): Camera {
    return this.config.item;
  }

  picture(): Rectangle | undefined {
    return this.#hasPicture ? this.#surface.place : undefined;
  }

  setPosition(height: number, width: number, _top: number, _left: number): void {
    this.#size = { width, height };
    this.#surface.resize(this.#size);
    this.#metadata.setPosition(height, width);
    this.update();
  }

  stop(): void {
    this.#isStopped = true;
    this.update();
  }

  resume(): void {
    this.#isStopped = false;
    this.update();
  }

  uninitialize(): void {
    this.#life.abort();
    this.#end();
    this.#clear();
    this.#trouble.forget();
    this.#metadata.uninitialize();
  }

  /** Brings what is played in line with the mode, the search, the camera's status and the panel. */
  protected update(): void {
    if (this.signal.aborted) return;
    const wanted = findSource();
    // While nobody sees it, a live picture would get old, and a recorded one stays as it is.
    const source = this.#isStopped && wanted === 'live' ? undefined : wanted;
    if (source !== this.#source) {
      // A search that takes over from another one goes on at the picture that is shown.
      const goesOn = typeof source === 'object' && typeof this.#source === 'object';
      this.#source = source;
      this.#attempts.forgetFailures();
      this.#end();
      if (!goesOn) {
        this.#letGo();
        this.#trouble.tell('none');
      }
    }
    const isLost = this.#isLost;
    if (isLost && (this.#attempts.stage || this.#hasPicture)) {
      this.#clear();
      this.#trouble.tell('none'); // the panel's texts know of the loss themselves, and of its end
    }
    const hasRoom = this.#size.width > 0 || this.#size.height > 0;
    const isFree = hasRoom && !this.#isStopped && !this.#metadata.isHere;
    const isReady = this.isReady();
    if (!isReady && this.#hasPicture) {
      this.#clear(); // nobody would tell that it gets old
      this.#trouble.tell('none');
    }
    if (!source || isLost || !isFree || !isReady) this.#end();
    else if (!this.#attempts.stage) this.#begin(source);
  }

  /** Plays the same source from the beginning, and keeps its picture until the next one. */
  protected restart(): void {
    this.#end();
    this.update();
  }

  /** @param size of the picture, by which it keeps its shape; the panel's own size stretches it over the whole panel */
  protected show(picture: CanvasImageSource, size: Size): void {
    if (this.#metadata.isHere) return;
    this.#metadata.forget();
    this.#present(picture, size);
  }

  #present(picture: CanvasImageSource, size: Size): void {
    this.#surface.draw(picture, size);
    latest = { item: this, time: performance.now() };
    this.#watchdog?.feed();
    this.#attempts.forgetFailures();
    const wasSilent = this.#trouble.kind === 'late' || this.#trouble.kind === 'broken';
    if (wasSilent) hurry(this.config.item.server.id); // whatever else of its system was silent may answer as well
    this.#trouble.tell('none');
    if (!this.#hasPicture) {
      this.#hasPicture = true;
      this.config.node.classList.add('hasVideo');
    }
    publish('frameLoaded');
  }

  /** That of a JPEG, as it is to be seen. One of a view already has the shape in which it was asked for. */
  protected shapeOf(picture: Size): Size {
    const { item } = this.config;
    return isMade(item) ? picture : trueShape(picture, item.resolution);
  }

  /** Draws the present frame once more. */
  protected draw(picture: CanvasImageSource, size: Size): void {
    if (!this.#metadata.isHere) this.#surface.draw(picture, size);
  }

  /** Where the source has no frame. */
  showNothing(): void {
    if (this.#metadata.isHere) return;
    this.#watchdog?.feed();
    this.#attempts.forgetFailures();
    this.#clear();
    this.#trouble.tell(state.awaitsFrames && this.#source !== 'live' ? 'late' : 'empty');
  }

  #followMessages(): void {
    const { index, item } = this.config;
    const { signal } = this.#life;
    const update = () => this.update();
    for (const name of ['modeChange', 'searchModeChange', 'searchCreated', 'searchDestroyed'] as const) {
      subscribe(name, update, signal);
    }
    subscribe(
      'playStateChange',
      () => this.#source && this.#source !== 'live' && this.#followPlayState(),
      signal,
    );
    subscribe(
      'panelItemStatusUpdate',
      (status, panel) => {
        if (panel === index && status instanceof StatusCameraItem && status.instance === item)
          this.#follow(status);
      },
      signal,
    );
    // The list may tell only now that the camera is there, and in which formats it can be had, or no longer.
    subscribe('serverCamerasUpdated', ({ id }) => id === item.server.id && update(), signal);
    subscribe(
      'serverLoaded',
      (id, isLoaded) => isLoaded && id === item.server.id && this.#tryAgain(),
      signal,
    );
    // Until now, it has shown the whole camera.
    subscribe('panelDigitalPtzCreated', (_panel, view) => view === item && this.restart(), signal);
    addEventListener('online', () => this.#tryAgain(), { signal });
  }

  /** Ends the pause before the next attempt, since there is a new reason to hope. */
  #tryAgain(): void {
    if (this.#attempts.stage === 'pausing') this.restart();
  }

  #followPlayState(): void {
    // Where nothing can be had, the pause was the item's own wish.
    if (this.#attempts.stage !== 'pausing') this.onPlayState();
    else if (state.playState === playState.play) this.restart();
    this.update(); // stills may have ended what was played
  }

  #follow(status: StatusCameraItem): void {
    this.#frameStatus(status);
    this.update();
    this.#tryAgain(); // whoever tells this can be reached
  }

  #frameStatus({ motion, loss }: StatusCameraItem): void {
    const { index } = this.config;
    if (motion) publish('setFrameBorderPanel', index, 'var(--frame-motion)');
    else if (loss) publish('setFrameBorderPanel', index, 'var(--frame-loss)');
    else publish('removeFrameBorderPanel', index);
  }

  #begin(source: VideoSource): void {
    const play = async (signal: AbortSignal) => {
      if (source !== 'live' && !source.cameras.includes(this.config.item.sourceCamera)) {
        this.showNothing(); // the camera was gone when the search began, and the next one has it again
        return;
      }
      const watching = endingWith(signal);
      this.#watch(watching.signal);
      await this.play(source, signal);
      if (source !== 'live') watching.abort(); // a search that stands has shown its picture
    };
    this.#attempts.begin(play, () => this.#giveUp(source));
  }

  /** Tells when pictures fail to come. */
  #watch(signal: AbortSignal): void {
    const { frameRate } = this.config.item.sourceCamera;
    const patience = Math.max(PATIENCE.liveLate, PATIENCE.frames * frameIntervalOf({ fps: frameRate }));
    this.#watchdog = new Watchdog(
      patience,
      signal,
      () => this.#trouble.kind === 'none' && this.#trouble.tell('late'),
    );
  }

  #end(): void {
    this.#attempts.end();
    this.#watchdog = undefined;
  }

  #giveUp(source: VideoSource): void {
    this.#end();
    this.#trouble.tell('broken');
    this.#attempts.pause(() => this.restart());
    // A search that others still see goes on, and this camera may come back to it as to live video.
    const isAlone = !latest || latest.item === this || performance.now() - latest.time > PATIENCE.liveLate;
    if (source !== 'live' && isAlone) publish('changePlayState', playState.pause);
  }

  /** The source has changed. A still of the time from which the next one begins stays until that has a frame. */
  #letGo(): void {
    this.#hasPicture = false;
    // Whoever ends a search to begin another one asks for the still in the same task.
    if (this.#source !== 'live' && this.#metadata.hasStill) {
      queueMicrotask(() => this.#hasPicture || this.#metadata.isCurrent || this.#clear());
    } else this.#clear();
  }

  #clear(): void {
    this.#surface.clear();
    this.#metadata.forget();
    this.#hasPicture = false;
    this.config.node.classList.remove('hasVideo');
  }
}

function findSource(): VideoSource | undefined {
  if (state.modes.main !== mode.search) return 'live';
  return state.modes.search === searchMode.timeline ? state.search : undefined;
}
