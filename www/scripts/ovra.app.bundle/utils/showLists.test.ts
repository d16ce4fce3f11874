import { expect, onTestFinished, test, vi } from 'vitest';
import { connectSite } from '../../../../test/browser/connectedSite';
import { urls } from '../../api-v2/head/urls';
import ViewActions from '../actions/ViewActions';
import ServerStore from '../stores/ServerStore';
import { showLists } from './showLists';

test('a log-in under which a list is refused that was there before is replaced, since rights come with it', async () => {
  const { demo } = await connectSite();
  const [server] = ServerStore.getServers();
  if (!server) throw new Error('There is no recorder.');
  const { sessionId } = server;
  await demo.answer(urls.getViewList, { body: { success: false, errorText: 'Not permitted' } });
  vi.advanceTimersByTime(2000); // a list that has just come isn't asked for
  onTestFinished(showLists([ViewActions.fetchViews]));
  await expect.poll(() => server.isLoggedIn() && server.sessionId !== sessionId).toBe(true);
});
