/*
 * Checks the text of the Events button and whether it can be tapped, for several lists of events.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { render } from '../../../../test/browser/render';
import * as KZWEB2 from '../../api-v2';
import { EventMonitorBarEventsButton } from './EventMonitorBarEventsButton';

// The badge counts the entries that are false: three of five in the last row, and its number
// follows the label directly, hence "Events3". Only the first row has neither event nor note, so
// its tap must not be heard.
test.each([
  { acknowledged: [], name: 'Events', taps: 0 },
  { acknowledged: [], hasNote: true, name: 'Events', taps: 1 },
  { acknowledged: [true], name: 'Events', taps: 1 },
  { acknowledged: [false, true, false, true, false], name: 'Events3', taps: 1 },
])(
  'events that are looked into, $acknowledged, make the button "$name"',
  async ({ acknowledged, hasNote, name, taps }) => {
    let heard = 0;
    const receivedEvents = acknowledged.map((isDone) => ({
      event: new KZWEB2.EventMonitorLinkEvent(),
      time: new Date(),
      acknowledged: isDone,
    }));
    const contents = { receivedEvents, hasNote };
    render(<EventMonitorBarEventsButton show {...contents} onTap={() => heard++} />);
    const button = page.getByRole('button');
    await expect.element(button).toHaveTextContent(name);
    // Without force the click would wait for the button to become enabled, which it never does in
    // the first row.
    await userEvent.click(button, { force: true });
    expect(heard).toBe(taps);
  },
);
