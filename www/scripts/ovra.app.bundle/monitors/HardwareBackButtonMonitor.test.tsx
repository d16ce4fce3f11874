/*
 * Presses the back button of a fake phone and checks that one press takes away one thing, until
 * the application ends. The state is set through the actions, and `describeScreen` reads it back
 * from the stores and the document as one line of text. Before each test the live page and then
 * the search page are opened, so a test starts on search with live as the page to go back to.
 */
import { StrictMode, useState } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, test } from 'vitest';
import { userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../test/browser/fakePhone';
import { allow } from '../../../../test/browser/knownRecorders';
import { render } from '../../../../test/browser/render';
import ApplicationActions from '../actions/ApplicationActions';
import PanelActions from '../actions/PanelActions';
import UiStateActions from '../actions/UiStateActions';
import { Dialog } from '../common/components/Dialog';
import { FullScreenContainer } from '../fullscreen/FullScreenContainer';
import { PageTypes } from '../libs/PageTypes';
import ApplicationStore from '../stores/ApplicationStore';
import PanelStore from '../stores/PanelStore';
import UiStateStore from '../stores/UiStateStore';
import { Camera } from '../types/Camera';
import { Permission } from '../types/Permission';
import { HardwareBackButtonMonitor } from './HardwareBackButtonMonitor';

/** Leaves the page within the press, before any later listener could hear it. */
function Question({ title }: { title: string }) {
  const [isOpen, setOpen] = useState(true);
  return <Dialog title={title} isOpen={isOpen} onRequestClose={() => flushSync(() => setOpen(false))} />;
}

/**
 * The order is fixed: page, focus, dialogs as they stand in the document, drawer. What is absent
 * is filtered out, so search with a focus and both dialogs reads 'search focus lower upper'.
 */
const describeScreen = () =>
  [
    ApplicationStore.getCurrentPageInfo().pageId,
    PanelStore.getFocusCamera('search') && 'focus',
    ...[...document.querySelectorAll('[role="dialog"]')].map(({ textContent }) => textContent),
    ApplicationStore.getNavigationDrawerState() && 'drawer',
  ]
    .filter(Boolean)
    .join(' ');

beforeEach(() => {
  ApplicationActions.resetAllData();
  allow(Permission.live.base);
  ApplicationActions.changePage(PageTypes.live);
  ApplicationActions.changePage(PageTypes.search);
});

const questions = () => (
  <>
    <Question title="lower" />
    <Question title="upper" />
  </>
);
const monitor = () => <HardwareBackButtonMonitor />;

// A dialog that closes within the press is gone when a later listener looks, and that one might
// then take a second thing away. So both orders of listening are tried.
test.each([
  { first: 'the monitor', parts: [monitor, questions] },
  { first: 'the dialogs', parts: [questions, monitor] },
])('each press takes away one thing, then the application ends: $first first', ({ parts }) => {
  const phone = startFakePhone();
  // In strict mode React runs effects, their clean-up and the effects again, so a claim on the
  // button that was not given back would show here.
  for (const part of parts) render(<StrictMode>{part()}</StrictMode>);
  PanelActions.setFocusCamera({ groupId: 'search', camera: new Camera() });
  ApplicationActions.showNavigationDrawer(true);

  // Five presses take away the drawer, the upper dialog, the lower one, the focus and the search
  // page, in this order, and none may end the application.
  for (const left of ['search focus lower upper', 'search focus lower', 'search focus', 'search', 'live']) {
    phone.pressBack();
    expect([describeScreen(), phone.exits]).toEqual([left, 0]);
  }
  phone.pressBack();
  expect(phone.exits).toBe(1);
});

test('on the live page a press ends the choice for a search, then the focus, then the editing; Escape ends no more', async () => {
  const phone = startFakePhone();
  render(monitor());
  ApplicationActions.changePage(PageTypes.live);
  const readModes = () =>
    [
      PanelStore.getSelection('live', 'search') && 'selection',
      PanelStore.getFocusCamera('live') && 'focus',
      PanelStore.enableDnD() && 'editing',
    ].filter(Boolean);
  const pressEscape = () => userEvent.keyboard('{Escape}');

  // Escape has to go through the same three steps as the button, so the modes are set anew for
  // each kind of press.
  for (const press of [phone.pressBack, pressEscape]) {
    PanelActions.setSelection({ id: 'live', selectionId: 'search' });
    PanelActions.setFocusCamera({ groupId: 'live', camera: new Camera() });
    PanelActions.setEnableDnD(true);
    for (const left of [['focus', 'editing'], ['editing'], []]) {
      await press();
      expect(readModes()).toEqual(left);
    }
  }
  // Nothing is left to end but the page itself, which Escape may not leave. The same state ends
  // the application with the back button.
  await pressEscape();
  expect(phone.exits).toBe(0);
  phone.pressBack();
  expect(phone.exits).toBe(1);
});

test('a press in full screen only brings the tool bar back', () => {
  const phone = startFakePhone();
  render(monitor());
  render(<FullScreenContainer />);
  ApplicationActions.changePage(PageTypes.live);
  // The monitor counts full screen as an open layer and does not use the press, so the container
  // must have rendered by then to answer it.
  flushSync(() => UiStateActions.setFullScreen(true));
  phone.pressBack();
  expect([UiStateStore.getFullScreen(), phone.exits]).toEqual([false, 0]);
});

test('a focus on a page that shows none swallows no press', () => {
  const phone = startFakePhone();
  render(monitor());
  ApplicationActions.changePage(PageTypes.live);
  ApplicationActions.changePage(PageTypes.cameraDetails);
  // This group is not among those whose focus the monitor looks at, so the press goes on to the
  // page change.
  PanelActions.setFocusCamera({ groupId: 'cameraDetails', camera: new Camera() });
  phone.pressBack();
  expect(describeScreen()).toBe('live');
});
