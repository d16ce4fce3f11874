import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { startInstallation } from '../../../../test/browser/installation';
import { listRecorders } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import { MessageDialog } from '../common/components/MessageDialog';
import { SUCCESSOR_PAGES } from '../libs/device/UrlUtils';
import { runLater } from '../libs/flux/runLater';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import { ApplyDefaultsDialog } from './ApplyDefaultsDialog';
import { NewAppDialog } from './NewAppDialog';
import { UsageStatsDialog } from './UsageStatsDialog';

async function isMessageShown() {
  render(<NewAppDialog />);
  await new Promise<void>(runLater);
  return ApplicationStore.getMessageDialogData() !== null;
}

test.each([
  { versions: [], isShown: true },
  { versions: [undefined, '24.9.0.0'], isShown: true },
  { versions: [undefined, '24.8.9.9', '25.1.0'], isShown: false },
])('with recorders of $versions, the message is shown: $isShown', async ({ versions, isShown }) => {
  startFakePhone();
  listRecorders(versions.length).forEach((server, index) => {
    const version = versions[index];
    server.detailInfo = version ? new KZWEB2.ServerDetailInfo('', 0, '', '', version) : null;
  });
  expect(await isMessageShown()).toBe(isShown);
});

test('a browser has no app store', async () => {
  expect(await isMessageShown()).toBe(false);
});

test.each([
  { name: 'Dismiss', opened: [] },
  { name: 'Download Now', opened: [SUCCESSOR_PAGES.androidStore] },
])('after $name the message does not come again', async ({ name, opened }) => {
  const { phone, restart } = await startInstallation();
  render(<MessageDialog />);
  render(<NewAppDialog />);
  const button = page.getByRole('button', { name });
  await expect.element(button).toBeVisible();
  ApplicationActions.changePage(PageTypes.configuration); // a start may find a better page than its first one
  await button.click();
  await expect.poll(ApplicationStore.isNewAppDialogDismissed).toBe(true);
  expect(phone.openedAddresses).toEqual(opened);

  await restart();
  expect(await isMessageShown()).toBe(false);
});

test('the questions of a start come one after another', async () => {
  await startInstallation();
  ApplicationActions.setDefaultsRestoreFile('{}');
  render(
    <>
      <MessageDialog />
      <ApplyDefaultsDialog />
      <NewAppDialog />
      <UsageStatsDialog />
    </>,
  );
  for (const name of ['Cancel', 'Dismiss', 'Decline']) {
    const button = page.getByRole('button', { name });
    await expect.element(button).toBeVisible();
    expect(page.getByRole('dialog').elements()).toHaveLength(1);
    await button.click();
  }
});
