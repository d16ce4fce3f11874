/** Gives the page `takeRows`: how many rows of lists are on the screen, and the most it has held since the last call. */
Object.assign(window, {
  takeRows: (() => {
    const findRows = () => document.querySelectorAll('li[data-index]');
    let most = 0;
    const look = () => {
      most = Math.max(most, findRows().length);
    };
    new MutationObserver(look).observe(document, { childList: true, subtree: true });

    return async () => {
      const onScreen = await new Promise<number>((resolve) => {
        const observer = new IntersectionObserver((rows) => {
          observer.disconnect();
          resolve(rows.filter(({ isIntersecting }) => isIntersecting).length);
        });
        for (const row of findRows()) observer.observe(row);
      });
      const held = most;
      most = findRows().length;
      return { onScreen, held };
    };
  })(),
});
