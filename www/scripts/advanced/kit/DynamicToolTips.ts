import { elementOf, type Place } from '../core/elements';

/** Gives a label that is cut off its whole text as a tool tip, once the pointer or the focus reaches it. */
export class DynamicToolTips {
  constructor({
    rootNode,
    selector = '[data-dynamic-tooltips="true"]',
  }: { rootNode?: Place; selector?: string }) {
    const explain = ({ target }: Event) => {
      const reached = target as Element;
      const label = reached.closest<HTMLElement>(selector) ?? reached.querySelector<HTMLElement>(selector);
      if (!label) return;
      if (label.scrollWidth > label.clientWidth) label.title = label.textContent?.trim() ?? '';
      else label.removeAttribute('title');
    };
    for (const event of ['pointerover', 'focusin']) elementOf(rootNode).addEventListener(event, explain);
  }
}
