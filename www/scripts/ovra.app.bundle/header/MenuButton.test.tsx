/*
 * Checks that the button opens the drawer, and that an alert changes both its look and its
 * description.
 */
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import SystemAlertsActions from '../actions/SystemAlertsActions';
import ApplicationStore from '../stores/ApplicationStore';
import { MenuButton } from './MenuButton';

test('the menu button opens the drawer, and is marked as soon as an alert waits there', async () => {
  ApplicationActions.resetAllData();
  SystemAlertsActions.dismissWhatsNewAlert(); // every installation begins with one
  const { container } = render(<MenuButton />);
  const button = page.getByRole('button', { name: 'Menu' });
  await userEvent.click(button);
  expect(ApplicationStore.getNavigationDrawerState()).toBe(true);

  // The mark is found by counting, as it has neither a role nor a name to look for: an alert must
  // add exactly one element.
  const unmarked = container.querySelectorAll('*').length;
  const service = new KZWEB2.Service('https://gate.example');
  // The drawing has to be finished when this returns, since the next line counts the elements at
  // once, without waiting.
  flushSync(() => SystemAlertsActions.addConfigAlert({ service, description: 'Unable to connect.' }));
  expect(container.querySelectorAll('*').length).toBe(unmarked + 1);
  expect(button.element()).toHaveAttribute('aria-description', 'Alerts are waiting.');
});
