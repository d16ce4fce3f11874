const sides = ['left', 'right', 'top', 'bottom'] as const;

/** Moves a text beside the bar that an outside component shows along the same edge of the panel. */
export function keepClear(panel: HTMLElement, text: HTMLElement): void {
  text.style.padding = '';
  const bar = panel.querySelector<HTMLElement>('.association-bar:not(.autoHide)');
  const side = sides.find((edge) => bar?.classList.contains(edge) && text.classList.contains(edge));
  if (!bar || !side) return;
  const isUpright = side === 'left' || side === 'right';
  text.style.setProperty(`padding-${side}`, `${isUpright ? bar.offsetWidth : bar.offsetHeight}px`);
}
