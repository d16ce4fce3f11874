/**
 * Gives the page `watchPanels`, which tells for each panel with a picture whether that moves, by the name that a screen
 * reader says, such as "Front Door: moving".
 */
Object.assign(
  window,
  (() => {
    /** Milliseconds in which a slow camera on a busy machine sends several pictures. */
    const PATIENCE = 8000;
    const PAUSE = 100;

    const drawn = new WeakMap<HTMLCanvasElement, number>();
    const { drawImage } = CanvasRenderingContext2D.prototype;
    Object.assign(CanvasRenderingContext2D.prototype, {
      drawImage(this: CanvasRenderingContext2D, ...picture: Parameters<typeof drawImage>) {
        drawn.set(this.canvas, (drawn.get(this.canvas) ?? 0) + 1);
        drawImage.apply(this, picture);
      },
    });

    const countFrames = (screen: Element): number =>
      screen instanceof HTMLVideoElement
        ? screen.getVideoPlaybackQuality().totalVideoFrames
        : screen instanceof HTMLCanvasElement
          ? (drawn.get(screen) ?? 0)
          : 0;

    /** What lies over or around a screen and bears a name is its panel. */
    const nameOf = (screen: Element): string | undefined => {
      const { x, y, width, height } = screen.getBoundingClientRect();
      const isSeen = width > 0 && height > 0;
      const stack = isSeen ? document.elementsFromPoint(x + width / 2, y + height / 2) : [];
      return (
        stack.find((element) => element.hasAttribute('aria-label'))?.getAttribute('aria-label') ?? undefined
      );
    };

    return {
      async watchPanels(): Promise<string[]> {
        const screens = [...document.querySelectorAll('main canvas, main video')];
        const before = new Map(screens.map((screen) => [screen, countFrames(screen)]));
        const names = new Set(screens.flatMap((screen) => nameOf(screen) ?? []));
        const moving = new Set<string>();
        for (let waited = 0; waited < PATIENCE && moving.size < names.size; waited += PAUSE) {
          await new Promise((resolve) => setTimeout(resolve, PAUSE));
          for (const screen of screens) {
            const name = nameOf(screen);
            if (name !== undefined && countFrames(screen) > (before.get(screen) ?? 0) + 1) moving.add(name);
          }
        }
        return [...names].map((name) => `${name}: ${moving.has(name) ? 'moving' : 'still'}`);
      },
    };
  })(),
);
