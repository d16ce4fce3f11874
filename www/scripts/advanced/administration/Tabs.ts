import { publish, subscribe } from '../core/bus';
import type { ConfigPage } from './ConfigPage';
import { PageStack } from './PageStack';
import { tabScripts } from './tabScripts';

type TabsConfig = {
  /** The page that has the tabs. */
  page: ConfigPage;
  /** The strip, whose elements of class "tab" name their tabs in `data-tab`. */
  tabs: HTMLElement;
  /** Where the tabs are shown. */
  content: HTMLElement;
  /** What all tabs are about. */
  parameters?: readonly unknown[];
};

let strips = 0;

/** The tabs of an administration page. Each comes with its markup and its script, as the pages do. */
export class Tabs {
  constructor({ page, tabs, content, parameters = [] }: TabsConfig) {
    const id = strips++;
    const buttons = [...tabs.querySelectorAll<HTMLElement>('.tab')];
    tabs.hidden = buttons.length === 1; // which leaves nothing to choose
    const mark = (shown: string) => {
      for (const button of buttons) {
        const isShown = button.dataset.tab === shown;
        button.classList.toggle('selected', isShown);
        button.ariaSelected = `${isShown}`;
        button.tabIndex = isShown ? 0 : -1;
      }
    };
    const stack = new PageStack({
      place: content,
      className: 'tabContainer',
      scripts: tabScripts,
      onLoaded: (tab) => publish('tabLoaded', id, tab.name, tab.container, tab.parameters),
    });
    const open = (name: string) => {
      mark(name);
      void stack.open({ name, systemId: page.systemId, parameters });
    };

    for (const button of buttons) {
      button.addEventListener('click', () => publish('showTab', id, button.dataset.tab ?? ''));
    }
    tabs.addEventListener('keydown', ({ key }) => {
      const step = { ArrowLeft: -1, ArrowRight: 1 }[key];
      const current = buttons.findIndex(({ ariaSelected }) => ariaSelected === 'true');
      const next = step && buttons.at((current + step) % buttons.length);
      if (!next) return;
      next.focus();
      next.click();
    });
    subscribe('showTab', (strip, name) => void (strip === id && open(name)), page.ending);
    page.whileShown((until) => {
      stack.setVisible(true);
      until.addEventListener('abort', () => stack.setVisible(false), { once: true });
    });
    page.ending.addEventListener('abort', () => stack.endAll(() => true), { once: true });

    publish('tabsCreated', { id, tabs, content });
    const first = buttons[0]?.dataset.tab;
    if (!stack.wanted && first) publish('showTab', id, first);
  }
}
