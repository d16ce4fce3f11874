import { type End, replace } from './replace';

/** Up to Safari 18.3 or so, each frame of a media source tells the position 0. */
export function tellNoTimeOfFrames(): End {
  const request = HTMLVideoElement.prototype.requestVideoFrameCallback;
  return replace(HTMLVideoElement.prototype, 'requestVideoFrameCallback', {
    value(this: HTMLVideoElement, onFrame: VideoFrameRequestCallback) {
      const isFed = this.src.startsWith('blob:');
      return request.call(this, (now, frame) => onFrame(now, isFed ? { ...frame, mediaTime: 0 } : frame));
    },
  });
}

/**
 * Safari gives a media source the duration of its buffer, unless somebody has set another one. Where it runs dry, it has ended, and
 * whoever plays it again begins with what is left of its start.
 */
export function endWhereItRunsDry(): End {
  const sources = new Map<string, MediaSource>();
  const endless = new WeakSet<MediaSource>();
  const ended = new WeakSet<HTMLMediaElement>();
  const habit = new AbortController();
  const { createObjectURL } = URL;
  const { play } = HTMLMediaElement.prototype;
  const duration = Object.getOwnPropertyDescriptor(MediaSource.prototype, 'duration');
  const hasEnded = Object.getOwnPropertyDescriptor(HTMLMediaElement.prototype, 'ended');

  const onWaiting = ({ target }: Event) => {
    if (!(target instanceof HTMLMediaElement) || target.seeking) return;
    const source = sources.get(target.src);
    if (!source || endless.has(source) || target.readyState < target.HAVE_CURRENT_DATA) return;
    target.pause();
    ended.add(target);
    target.dispatchEvent(new Event('ended'));
  };
  const ends = [
    replace(URL, 'createObjectURL', {
      value(object: Blob | MediaSource) {
        const address = createObjectURL.call(URL, object);
        if (object instanceof MediaSource) sources.set(address, object);
        return address;
      },
    }),
    replace(MediaSource.prototype, 'duration', {
      ...duration,
      set(this: MediaSource, seconds: number) {
        duration?.set?.call(this, seconds);
        if (seconds === Infinity) endless.add(this);
      },
    }),
    replace(HTMLMediaElement.prototype, 'ended', {
      get(this: HTMLMediaElement) {
        return ended.has(this) || hasEnded?.get?.call(this);
      },
    }),
    replace(HTMLMediaElement.prototype, 'play', {
      value(this: HTMLMediaElement) {
        this.addEventListener('waiting', onWaiting, { signal: habit.signal });
        if (ended.delete(this)) this.currentTime = 0;
        return play.call(this);
      },
    }),
    () => habit.abort(),
  ];
  return () => {
    for (const end of ends) end();
  };
}
