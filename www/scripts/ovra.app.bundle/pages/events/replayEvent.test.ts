import { expect, onTestFinished, test, vi } from 'vitest';
import { connectSite } from '../../../../../test/browser/connectedSite';
import { nextAction } from '../../../../../test/browser/nextAction';
import * as KZWEB2 from '../../../api-v2';
import SearchActions from '../../actions/SearchActions';
import { askForNeeds } from '../../utils/askForNeeds';
import { replayEvent } from './replayEvent';

test('the recordings are found of an event whose view was made since', async () => {
  const { demo } = await connectSite();
  onTestFinished(askForNeeds());
  vi.advanceTimersByTime(5000);
  await demo.addItem(1, 'views', 'Tuesday');
  const { View } = KZWEB2.EventMonitorLinkTargetTypes;
  const target = new KZWEB2.EventMonitorLinkTarget('', 'Tuesday', View, '', ['Site']);
  const event = new KZWEB2.EventMonitorLinkEvent(new KZWEB2.EventMonitorLink(null, null, '', null, target));
  const searched = nextAction(SearchActions.getSearch);
  void replayEvent({ event, from: new Date(), time: new Date() });
  const items = ['Front door', 'Back door', 'Lobby mic'].map((name) => ({ name }));
  expect(await searched).toMatchObject({ payload: { items } });
});
