import type { Camera } from '../../../api-v2/video/Camera';
import type { ThumbnailSearch } from '../../../api-v2/video/ThumbnailSearch';
import { publish, subscribe } from '../../core/bus';
import { getInterval } from '../../core/dates';
import { oncePerTask } from '../../core/oncePerTask';
import { _ } from '../../core/texts';
import { getSearched } from '../../state/searched';
import { state } from '../../state/state';
import { RecordingSession } from '../RecordingSession';
import { isSame } from '../sourceOf';
import { areThumbnailsShown } from './panels';
import type { Range } from './ranges';

type Subject = Range & { readonly camera: Camera };
/** `interval` is in seconds. */
type Wish = Subject & { readonly interval: number };

type Stage =
  | { readonly is: 'none' }
  | {
      readonly is: 'asked' | 'empty' | 'failed';
      readonly wish: Wish;
      readonly session: RecordingSession<ThumbnailSearch>;
    }
  | {
      readonly is: 'found';
      readonly wish: Wish;
      readonly session: RecordingSession<ThumbnailSearch>;
      readonly search: ThumbnailSearch;
    };

const isEqual = (one: Wish, other: Wish): boolean =>
  isAbout(one, other.camera, other.start, other.end) && one.interval === other.interval;

const isAbout = ({ camera, start, end }: Subject, other: Camera, otherStart: Date, otherEnd: Date): boolean =>
  isSame(camera, other) && +start === +otherStart && +end === +otherEnd;

/**
 * Owns the thumbnails of a search. Several parts of the client ask for them, each when it thinks that they are due: equal
 * requests are answered once, and those for another camera or range than the present one are dropped.
 */
export class Thumbnails {
  #stage: Stage = { is: 'none' };
  /** Whether the panels know what was found. */
  #isTold = false;

  /** @param isAwaited tells whether another search is on its way */
  constructor(
    readonly isAwaited: () => boolean,
    readonly onFailure: (errorText: string) => void,
  ) {
    subscribe('createThumbnailSearch', (camera, start, end, interval) => {
      const subject = areThumbnailsShown() && !this.isAwaited() && findSubject();
      if (subject && isAbout(subject, camera, start, end)) this.#ask({ ...subject, interval });
    });
    subscribe('destroyThumbnailSearch', () => {
      this.#isTold = false;
      this.review();
    });
    subscribe('attachedThumbnailFrames', (frames) => {
      publish('thumbnailMarkOnMetadataContent', frames);
      if (this.#stage.is !== 'found') return;
      publish('thumbnailMarkOnTimeline', state.currentPanelItems.layout, this.#stage.wish.interval);
    });
  }

  end(): void {
    if (this.#stage.is !== 'none') void this.#stage.session.end();
    this.#stage = { is: 'none' };
    this.#isTold = false;
  }

  keep(onLost: () => void): void {
    if (this.#stage.is === 'found') this.#stage.session.keep(onLost);
  }

  /**
   * Sees soon that the panels have the thumbnails of what is searched. Whoever has them cleared mostly asks for others at once;
   * if not, those are still wanted.
   */
  readonly review = oncePerTask(() => {
    if (!areThumbnailsShown()) return;
    if (this.isAwaited()) {
      this.#isTold = false; // should nothing come of it, those that are there are shown again
      publish('thumbnailSearchDestroyed', state.currentPanelItems.layout.length);
      return;
    }
    const subject = findSubject();
    if (subject) {
      const { layout } = state.currentPanelItems;
      this.#ask({ ...subject, interval: getInterval(subject.start, subject.end, layout) });
    } else {
      this.end();
      this.explain(state.searched ? _('Choose one camera, then search.') : '');
    }
  });

  #ask(wish: Wish): void {
    if (this.#stage.is !== 'none' && isEqual(this.#stage.wish, wish)) {
      if (!this.#isTold) this.#tell();
      return;
    }
    this.end();
    publish('thumbnailSearchDestroyed', state.currentPanelItems.layout.length);
    const { camera, start, end, interval } = wish;
    const session = new RecordingSession<ThumbnailSearch>(
      camera.server,
      [camera],
      (callback) => camera.getThumbnailSearch(callback, start, end, interval),
      ({ success, errorText }, search) => {
        this.#stage = search
          ? { is: 'found', wish, session, search }
          : { is: success ? 'empty' : 'failed', wish, session };
        this.#tell();
        if (!success) this.onFailure(errorText);
      },
    );
    this.#stage = { is: 'asked', wish, session };
  }

  #tell(): void {
    const stage = this.#stage;
    if (stage.is === 'none' || stage.is === 'asked') return;
    this.#isTold = true;
    if (stage.is === 'failed') {
      this.explain('');
    } else if (stage.is === 'found') {
      const { start, end, interval } = stage.wish;
      publish('thumbnailSearchCreated', stage.search, new Date(start), new Date(end), interval);
    } else if (areThumbnailsShown()) {
      const { length } = state.currentPanelItems.layout;
      for (let panel = 0; panel < length; panel++) publish('displayNoVideo', panel);
    }
  }

  /** Has the panels say why they show nothing. */
  explain(text: string): void {
    if (!areThumbnailsShown()) return;
    this.#isTold = false;
    const { length } = state.currentPanelItems.layout;
    publish('thumbnailSearchDestroyed', length);
    for (let panel = 0; panel < length; panel++) {
      const notice = document.createElement('span'); // a mere text would get a picture, for which small panels have no room
      notice.textContent = text;
      publish('setTextOsd', panel, text && notice, 'middle-center');
    }
  }
}

function findSubject(): Subject | undefined {
  const searched = getSearched();
  const [camera] = searched?.cameras ?? [];
  return searched && camera && { camera, start: searched.start, end: searched.end };
}
