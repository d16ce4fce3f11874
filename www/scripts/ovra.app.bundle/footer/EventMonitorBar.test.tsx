import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import { PanelGroupTypes } from '../libs/video/PanelGroupTypes';
import { EventMonitorBar } from './EventMonitorBar';

test('the focus goes back to the page when the bar ends by key', async () => {
  ApplicationActions.resetAllData();
  render(
    <>
      <button type="button">Gate</button>
      <EventMonitorBar id={PanelGroupTypes.live} />
    </>,
  );
  const gate = page.getByRole('button', { name: 'Gate' });
  gate.element().focus();
  EventMonitoringActions.setActiveProfile(Object.assign(new KZWEB2.EventMonitorProfile(), { name: 'Night' }));
  const end = page.getByRole('button', { name: 'End event monitoring' });
  await expect.element(end).toBeVisible();
  end.element().focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(gate).toHaveFocus();
});
