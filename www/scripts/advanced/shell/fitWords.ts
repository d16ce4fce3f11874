import { subscribe } from '../core/bus';

/**
 * Drops words of the tool bar where not all of them have room, which depends on the language, the window and what the bar has to
 * offer at the moment.
 */
export function fitWords(bar: HTMLElement): void {
  const fit = () => {
    bar.classList.remove('terse');
    const end = Math.max(...Array.from(bar.children, (group) => group.getBoundingClientRect().right));
    bar.classList.toggle('terse', end + bar.scrollLeft > bar.getBoundingClientRect().right);
  };
  subscribe('toolbarLayoutChanged', fit); // before anything of the new mode is drawn
  // Within the observer's turn, the change would set off the next one.
  const observer = new ResizeObserver(() => requestAnimationFrame(fit));
  for (const element of [bar, ...bar.children]) observer.observe(element);
}
