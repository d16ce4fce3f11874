/**
 * Gives the page `frameWork`: how many pictures have been drawn, and what else was done with each of them: how often the browser
 * had to tell what the page is laid out like, and how often the document was changed.
 */
Object.assign(
  window,
  (() => {
    const frameWork = { frames: 0, layouts: 0, changes: 0 };
    let isDrawing = false;
    const { drawImage } = CanvasRenderingContext2D.prototype;
    Object.assign(CanvasRenderingContext2D.prototype, {
      drawImage(this: CanvasRenderingContext2D, ...picture: Parameters<typeof drawImage>) {
        frameWork.frames += 1;
        isDrawing = true;
        // The observer hears of changes after the first of these, and before the second.
        queueMicrotask(() =>
          queueMicrotask(() => {
            isDrawing = false;
          }),
        );
        drawImage.apply(this, picture);
      },
    });

    const count = (prototype: object, names: readonly string[]) => {
      for (const name of names) {
        const { get, value, ...rest } = Object.getOwnPropertyDescriptor(prototype, name) ?? {};
        const read = function (this: unknown, ...args: unknown[]) {
          if (isDrawing) frameWork.layouts += 1;
          return (get ?? value).apply(this, args);
        };
        Object.defineProperty(prototype, name, { ...rest, ...(get ? { get: read } : { value: read }) });
      }
    };
    const sizes = ['clientWidth', 'clientHeight', 'scrollWidth', 'scrollHeight'];
    count(Element.prototype, ['getBoundingClientRect', ...sizes]);
    count(HTMLElement.prototype, ['offsetWidth', 'offsetHeight', 'offsetTop', 'offsetLeft']);
    new MutationObserver((changes) => {
      if (isDrawing) frameWork.changes += changes.length;
    }).observe(document, { subtree: true, childList: true, characterData: true, attributes: true });
    return { frameWork };
  })(),
);
