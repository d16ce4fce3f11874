/*
 * Renders a camera list without rows against a demo with one recorder, and checks what stands in
 * their place while the request is held, once it is answered, and when a request fails. Each test
 * first sets how the demo answers, then adds the service and renders, so the list meets that
 * answer from its first request on.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { addService } from '../../../../../test/browser/addService';
import { startDemo } from '../../../../../test/browser/demo';
import { serverDefaults } from '../../../../../test/browser/operator';
import { render } from '../../../../../test/browser/render';
import { urls } from '../../../api-v2/head/urls';
import ServerActions from '../../actions/ServerActions';
import { PageTypes } from '../../libs/PageTypes';
import { RuntimeInitializer } from '../../monitors/startup/RuntimeInitializer';
import ApplicationStore from '../../stores/ApplicationStore';
import { FilterCount } from './FilterCount';
import { List } from './List';
import { NoItems } from './NoItems';

/**
 * With a `total` of 0, `NoRows` can't put the missing rows down to a filter text, so a failure
 * reaches `MissingItems`.
 */
const list = (
  <>
    <RuntimeInitializer />
    <List
      id="cameras"
      header={
        <FilterCount
          displayed={0}
          total={0}
          filteredContent=""
          totalContent="{0} cameras"
          totalContentSingle=""
        />
      }
      noItems={<NoItems call={ServerActions.fetchCameras} total={0} header="No available Cameras" />}
    />
  </>
);

test('a list without rows says that it loads, and only then counts none', async () => {
  const demo = await startDemo({ recorders: ['northGate'] });
  // Held before the service is added, or the answer could arrive before the loading text is looked
  // for.
  await demo.hold(urls.getCameraList);
  addService(demo.url, { serverDefaults });
  render(list);
  await expect.element(page.getByText('Loading…')).toBeVisible();
  await expect.element(page.getByText('0 cameras')).not.toBeVisible();
  await demo.release(urls.getCameraList);
  await expect.element(page.getByText('No available Cameras')).toBeVisible();
  await expect.element(page.getByText('0 cameras')).toBeVisible();
});

// A failed camera request counts as failed loading. Without the log-in or the list of recorders
// there is no connection to ask for cameras, hence the other header.
test.each([
  { what: 'the cameras', path: urls.getCameraList, says: 'Loading has failed' },
  { what: 'the log-in', path: urls.login, says: 'Not Connected' },
  { what: 'the list of recorders', path: urls.getServerList, says: 'Not Connected' },
])('where $what can not be had, it says so and leads to the recorders', async ({ path, says }) => {
  const demo = await startDemo({ recorders: ['northGate'] });
  await demo.answer(path, { status: 500 });
  addService(demo.url, { serverDefaults });
  render(list);
  await expect.element(page.getByText(says)).toBeVisible();
  await page.getByText('Manage Servers').click();
  expect(ApplicationStore.getCurrentPageInfo().pageId).toBe(PageTypes.servers);
});
