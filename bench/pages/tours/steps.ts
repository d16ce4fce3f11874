/**
 * Gives the page `steps`: when each view of a tour came onto the live page, and with how many panels; and `awaitStep`, which
 * waits for the next one with so many. No two views that follow each other may have the same number.
 */
Object.assign(
  window,
  (() => {
    const steps: { time: number; panels: number }[] = [];
    const waiting = new Map<number, () => void>();
    const look = () => {
      const panels = document.querySelectorAll('[data-page="live"] [data-slot]').length;
      if (panels === 0 || panels === steps.at(-1)?.panels) return;
      steps.push({ time: performance.now(), panels });
      waiting.get(panels)?.();
      waiting.delete(panels);
    };
    new MutationObserver(look).observe(document, { childList: true, subtree: true });
    return {
      steps,
      awaitStep: (panels: number) => new Promise<void>((resolve) => waiting.set(panels, resolve)),
    };
  })(),
);
