import { handOf } from './handOf';

/**
 * Keeps the click that the browser still makes of a press from everybody, since the press has had its effect already. Keys and
 * screen readers click on.
 */
export function swallowClick(): void {
  const isOver = new AbortController();
  const options = { capture: true, signal: isOver.signal };
  const swallow = (click: MouseEvent) => {
    if (!handOf(click)) return;
    click.stopImmediatePropagation();
    click.preventDefault();
    isOver.abort();
  };
  addEventListener('click', swallow, options);
  addEventListener('pointerdown', () => isOver.abort(), options);
}
