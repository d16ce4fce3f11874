import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../test/browser/addService';
import { startDemo } from '../../../../test/browser/demo';
import { serverDefaults } from '../../../../test/browser/operator';
import { render } from '../../../../test/browser/render';
import { urls } from '../../api-v2/head/urls';
import { RuntimeInitializer } from '../monitors/startup/RuntimeInitializer';
import { GroupsPage } from './groups/GroupsPage';
import { ToursPage } from './tours/ToursPage';
import { ViewsPage } from './views/ViewsPage';

test.each([
  { what: 'views', Page: ViewsPage, path: urls.getViewList },
  { what: 'tours', Page: ToursPage, path: urls.tours },
  { what: 'groups', Page: GroupsPage, path: urls.groups },
])('where the $what of a recorder can not be had, the page says so', async ({ Page, path }) => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.answer(path, { status: 500 });
  addService(demo.url, { serverDefaults });
  render(
    <>
      <RuntimeInitializer />
      <Page />
    </>,
  );
  await expect.element(page.getByText('Loading has failed')).toBeVisible();
});
