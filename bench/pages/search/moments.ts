/**
 * Gives the page `moments`: the times to which the timeline was dragged, when the finger was lifted last, and when a
 * picture was drawn last. The first are by the clock, the others milliseconds since the start of the page.
 */
Object.assign(
  window,
  (() => {
    const moments = { dragged: [] as { at: number; time: number }[], liftedAt: 0, drawnAt: 0 };
    const { drawImage } = CanvasRenderingContext2D.prototype;
    Object.assign(CanvasRenderingContext2D.prototype, {
      drawImage(this: CanvasRenderingContext2D, ...picture: Parameters<typeof drawImage>) {
        if (this.canvas.isConnected) moments.drawnAt = performance.now();
        drawImage.apply(this, picture);
      },
    });
    addEventListener(
      'touchend',
      () => {
        moments.liftedAt = performance.now();
      },
      true,
    );
    const strips = new MutationObserver((changes) => {
      for (const { target } of changes)
        moments.dragged.push({ at: Date.now(), time: Number((target as Element).ariaValueNow) });
    });
    strips.observe(document, { subtree: true, attributeFilter: ['aria-valuenow'] });
    return { moments };
  })(),
);
