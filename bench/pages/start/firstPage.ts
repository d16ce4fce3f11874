/** Gives the page `firstPage`: when "Live" was on the screen, and the requests until then. Times count from the navigation. */
Object.assign(window, {
  firstPage: new Promise((resolve) => {
    const isLive = ({ textContent }: Element) => textContent === KZ._('Live');
    const report = () =>
      resolve({
        drawnAt: performance.now(),
        requests: performance.getEntriesByType('resource').map(({ name, startTime, duration }) => ({
          url: name,
          start: startTime,
          end: startTime + duration,
        })),
      });

    const observer = new MutationObserver(() => {
      if (![...document.querySelectorAll('h1')].some(isLive)) return;
      observer.disconnect();
      requestAnimationFrame(() => setTimeout(report)); // the frame is drawn between the two
    });
    observer.observe(document, { childList: true, characterData: true, subtree: true });
  }),
});
