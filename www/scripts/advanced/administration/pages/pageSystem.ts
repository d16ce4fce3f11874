import { partOf } from '../../core/elements';
import type { PageScript } from '../ConfigPage';
import { nameSystem } from '../nameSystem';
import { Tabs } from '../Tabs';

export { default as markup } from '../../../../partials/pageSystem.html?raw';

/** The page of one system, all of which lies in tabs. */
export const start: PageScript = (page) => {
  nameSystem(page);
  new Tabs({
    page,
    tabs: partOf(page.container, '.tabs'),
    content: partOf(page.container, '.tabContent'),
    parameters: [page.systemId],
  });
};
