/*
 * Drives the action menu in a real browser by finger, mouse, keyboard and a phone's back button,
 * through its states: corner button, ring, list, or nothing. `drawMenu` and `renderMenu` set up a
 * menu whose actions write to a log, `seen` names the state from what is in the page, and
 * `waitFor` polls until it is reached. Several tests call `rest` before they aim or measure, as
 * the menu moves between states. The log then tells which actions ran, and in what order.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { type Locator, page, userEvent } from 'vitest/browser';
import { startFakePhone } from '../../../../../test/browser/fakePhone';
import { dragWithMouse, finger, middleOf } from '../../../../../test/browser/finger';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import HostDeviceActions from '../../actions/HostDeviceActions';
import { claimBackButton } from '../../modals/openLayers';
import HostDeviceStore from '../../stores/HostDeviceStore';
import { ActionMenu } from './ActionMenu';
import { ActionMenuItem } from './ActionMenuItem';
import { ListMenu } from './ListMenu';

const recorder = new KZWEB2.Server(new KZWEB2.Service('https://site.test/'), 'Recorder', '1', false, '0x1');
const device = new KZWEB2.AudioDevice(recorder, '1', 'Gate');

/**
 * Reads the store at the time of the call, so the answer can change without the test drawing the
 * menu again.
 */
const transmission = () => (HostDeviceStore.getAudioCaptureActive() ? 'Transmitting' : '');

type Sound = { log: string[]; isListening?: boolean; isTalking?: boolean; display?: boolean };

/** A menu in the corner of a page, with the actions of a group that can be heard and talked to. */
const drawMenu = ({ log, isListening = true, isTalking = true, display = true }: Sound) => (
  <div style={{ position: 'fixed', inset: 0 }}>
    <ActionMenu display={display}>
      {isListening && (
        <ActionMenuItem id="listen" icon="L" title="Disconnect Audio" onTap={() => log.push('disconnect')} />
      )}
      {isTalking && (
        <ActionMenuItem
          id="talk"
          icon="T"
          title="Press to talk"
          content="Gate"
          status={transmission}
          onPress={() => {
            // Press and release also switch the store that `transmission` reads, so 'Transmitting'
            // is there only between the two.
            log.push('press');
            HostDeviceActions.audioCaptureActive({ device, isActive: true });
          }}
          onPressUp={() => {
            log.push('up');
            HostDeviceActions.audioCaptureActive({ device, isActive: false });
          }}
        />
      )}
    </ActionMenu>
  </div>
);

function renderMenu() {
  const log: string[] = [];
  const { redraw } = render(drawMenu({ log }));
  // The log is shared by all drawings. What `change` leaves out falls back to the defaults, so
  // `change({})` brings back both actions.
  return { log, change: (sound: Partial<Sound>) => redraw(drawMenu({ log, ...sound })) };
}

const button = (name: string) => page.getByRole('button', { name });
const corner = () => button('Actions');
const ring = () => page.getByRole('toolbar', { name: 'Actions' });

const seen = () => {
  // The list is asked for first, since the ring may still be in the page while the list comes in.
  if (page.getByRole('dialog').query()) return 'list';
  if (ring().query()) return 'ring';
  return corner().query() ? 'corner' : 'nothing';
};
const waitFor = (state: string) => expect.poll(seen).toBe(state);

/** A finger that aims at what still moves may miss it. */
async function rest() {
  // Without the two frames, the count could be 0 before an animation has started, and the wait
  // would end too early.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame); // in which a movement begins
  await expect.poll(() => document.getAnimations().length).toBe(0);
}

test('swipes to the upper left open the menu further and further, one to the lower right closes it', async () => {
  renderMenu();
  const swipeMenu = async (open: Locator, x: number, y: number) => {
    await rest();
    await finger.drag(open.element(), { x, y });
  };
  await swipeMenu(corner(), 20, 20);
  // Straight up is not enough either; the ring opens at -50, -60, which also goes left.
  await swipeMenu(corner(), 0, -60);
  expect(seen()).toBe('corner');
  await swipeMenu(corner(), -50, -60);
  await waitFor('ring');
  await swipeMenu(ring(), 60, 50);
  await waitFor('corner');
  await swipeMenu(corner(), -50, -60);
  await waitFor('ring');
  await swipeMenu(ring(), -50, -60);
  await waitFor('list');
  await rest(); // until then the ring has a button of that name, too
  await userEvent.click(button('Dismiss'));
  await waitFor('corner');
});

test('a tap on the corner is none on the picture beneath', async () => {
  const touched = vi.fn();
  renderMenu();
  // Heard at the document, where a touch on the menu would arrive if the menu let it bubble.
  document.addEventListener('touchend', touched);
  onTestFinished(() => document.removeEventListener('touchend', touched));
  await rest();
  await finger.tap(corner().element());
  await waitFor('ring');
  expect(touched).not.toHaveBeenCalled();
});

test('whoever presses an action on the ring reads which one it is, and what comes of it', async () => {
  renderMenu();
  await userEvent.click(corner());
  await rest();
  await expect.element(ring().getByText('Disconnect Audio')).toBeVisible();
  // The finger stays down while the words are read, as the status is there only during the press.
  await finger.down(middleOf(button('Press to talk: Gate').element()));
  for (const words of ['Press to talk', 'Gate', 'Transmitting'])
    await expect.element(ring().getByText(words, { exact: true })).toBeVisible();
  await finger.up();
});

test('the whole menu works by keyboard', async () => {
  const { log } = renderMenu();
  await userEvent.tab();
  await expect.element(corner()).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  await waitFor('ring');
  // The first Tab reaches the listen action, Enter runs it, and the second Tab moves on to the
  // talk action.
  await userEvent.keyboard('{Tab}{Enter}{Tab}');
  await expect.element(button('Press to talk: Gate')).toHaveFocus();
  // `{ >}` holds the space bar down and `{/ }` lets it go, so the press lasts while the status is
  // looked for.
  await userEvent.keyboard('{ >}');
  await expect.element(page.getByText('Transmitting')).toBeVisible();
  await userEvent.keyboard('{/ }');
  expect(log).toEqual(['disconnect', 'press', 'up']);
  await userEvent.keyboard('{Escape}');
  await expect.element(corner()).toHaveFocus();
});

test('the back button closes the ring, and not the application', async () => {
  const leave = vi.fn(() => true);
  // Claimed before the menu is drawn, so that the open ring has to come before it. Only the second
  // press, with the ring closed, may reach `leave`.
  onTestFinished(claimBackButton(leave));
  const phone = startFakePhone();
  renderMenu();
  await userEvent.click(corner());
  await waitFor('ring');
  phone.pressBack();
  await waitFor('corner');
  expect(leave).not.toHaveBeenCalled();
  phone.pressBack();
  expect(leave).toHaveBeenCalledOnce();
});

test.each([
  { what: 'no action is left', change: { isListening: false, isTalking: false } },
  { what: 'it is hidden', change: { display: false } },
])('the menu closes when $what, and comes back closed', async ({ change }) => {
  const menu = renderMenu();
  await userEvent.click(corner());
  await userEvent.click(button('Display List'));
  await waitFor('list');
  menu.change(change);
  await waitFor('nothing');
  // Both actions and the display are back, yet the menu starts at the corner and not in the list
  // it was closed from; it doesn't take the focus either.
  menu.change({});
  await waitFor('corner');
  expect(document.body).toHaveFocus();
});

test('a press in the list shows what it does, and ends when its action goes', async () => {
  const { log, change } = renderMenu();
  await userEvent.click(corner());
  await userEvent.click(button('Display List'));
  await finger.down(middleOf(button('Press to talk Gate').element()));
  await expect.element(page.getByText('Transmitting')).toBeVisible();
  // The action goes while the finger is still down. Its 'up' must come at once, and lifting the
  // finger afterwards must not add a second one.
  change({ isTalking: false });
  expect(log).toEqual(['press', 'up']);
  await finger.up();
  expect(log).toEqual(['press', 'up']);
});

test.each(['ring', 'list'])(
  'in the %s, each action keeps its place, whatever comes and goes',
  async (shown) => {
    const log: string[] = [];
    // Starts with the talk action alone, so that the listen action, which is drawn before it,
    // arrives later and could push it aside.
    const { redraw } = render(drawMenu({ log, isListening: false }));
    const change = async (sound: Partial<Sound>) => {
      redraw(drawMenu({ log, ...sound }));
      await rest();
    };
    await userEvent.click(corner());
    if (shown === 'list') await userEvent.click(button('Display List'));
    await waitFor(shown);
    await rest();
    const placeOf = (name: string) => middleOf(button(name).element());
    const talk = placeOf('Press to talk');

    await change({ isListening: true });
    const listen = placeOf('Disconnect Audio');
    expect(placeOf('Press to talk')).toEqual(talk);
    await change({ isListening: true, isTalking: false });
    expect(placeOf('Disconnect Audio')).toEqual(listen);
    // The talk action is gone, but its button can still be found at its place. A tap there must
    // run nothing.
    await finger.tap(button('Press to talk').element()); // it came too late
    expect(log).toEqual([]);
    await change({ isListening: false });
    expect(placeOf('Press to talk')).toEqual(talk);
  },
);

test('the place of an action that has gone stays empty while a finger may still be on its way there', async () => {
  const draw = (...names: string[]) => (
    <div style={{ position: 'fixed', inset: 0 }}>
      <ActionMenu display>
        {names.map((name) => (
          <ActionMenuItem key={name} id={name} icon="A" title={name} />
        ))}
      </ActionMenu>
    </div>
  );
  const { redraw } = render(draw('Listen', 'Talk'));
  await userEvent.click(corner());
  await waitFor('ring');
  await rest();
  const placeOf = (name: string) => middleOf(button(name).element());
  const place = placeOf('Talk');

  // Save replaces Talk in the same drawing. Talk's button keeps its place for now, so Save has to
  // take another.
  redraw(draw('Listen', 'Save'));
  await rest();
  expect(placeOf('Talk')).toEqual(place);
  expect(placeOf('Save')).not.toEqual(place);
  // Moves the clock half a second on without waiting. By then the place is free, and the next new
  // action, Share, gets it.
  const now = performance.now() + 500;
  vi.spyOn(performance, 'now').mockReturnValue(now);
  onTestFinished(() => void vi.restoreAllMocks());
  redraw(draw('Listen', 'Save', 'Share'));
  expect(placeOf('Share')).toEqual(place);
});

test('a touch beside the quarter circle, or beside the ring, meets what lies beneath', async () => {
  renderMenu();
  const meetsMenu = (open: Locator) => {
    const { left, top } = open.element().getBoundingClientRect();
    // Points 2 and 30 pixels in from the upper left of the box. For the corner, the first lies
    // outside the curve and the second on the button; for the ring, both must miss the menu.
    const [outside, inside] = [2, 30].map((inset) => document.elementFromPoint(left + inset, top + inset));
    return [outside, inside].map((element) => element?.closest('[data-swiped]') !== null);
  };
  await expect.poll(() => meetsMenu(corner())).toEqual([false, true]);
  await userEvent.click(corner());
  await expect.poll(() => meetsMenu(ring())).toEqual([false, false]);
});

test('a list without actions says so', async () => {
  render(<ListMenu />);
  await expect.element(page.getByText('There are no actions currently available.')).toBeVisible();
});

describe('with more actions than the ring has room for', () => {
  /** Returns the names of the actions that will be run. */
  async function openRing() {
    const log: string[] = [];
    const names = Array.from({ length: 9 }, (_, index) => `Action ${index + 1}`);
    render(
      <div style={{ position: 'fixed', inset: 0 }}>
        <ActionMenu display>
          {names.map((name) => (
            <ActionMenuItem key={name} id={name} icon="A" title={name} onTap={() => log.push(name)} />
          ))}
        </ActionMenu>
      </div>,
    );
    await userEvent.click(corner());
    await expect.poll(() => document.getAnimations().length).toBe(0);
    return log;
  }

  test('the mouse turns the ring, and does not run the action beneath', async () => {
    const log = await openRing();
    // The drag starts on Action 4 and must not run it; the click afterwards runs Action 6, so the
    // log holds that one name.
    await dragWithMouse(button('Action 4').element(), { x: 100, y: -80 });
    await userEvent.click(button('Action 6'));
    expect(log).toEqual(['Action 6']);
  });

  test('a key gets to each of them', async () => {
    await openRing();
    // Nine actions and then the list button: the tenth Tab lands on the latter, so the actions
    // that don't fit count as stops too.
    for (let presses = 0; presses < 10; presses++) await userEvent.tab();
    await expect.element(button('Display List')).toHaveFocus();
    await expect.element(page.getByText('Show all actions')).toBeVisible();
  });
});
