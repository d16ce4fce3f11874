import type { ReactNode } from 'react';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { fakeScreen, startFakePhone } from '../../../../../../test/browser/fakePhone';
import { finger } from '../../../../../../test/browser/finger';
import { playHabit } from '../../../../../../test/browser/playHabit';
import { render } from '../../../../../../test/browser/render';
import { coverPage, coverPageForField } from '../../../../../../test/inside/habits/softKeyboard';
import * as KZWEB2 from '../../../../api-v2';
import ApplicationActions from '../../../actions/ApplicationActions';
import PanelActions from '../../../actions/PanelActions';
import UiStateActions from '../../../actions/UiStateActions';
import { UxConstants } from '../../../libs/UxConstants';
import { PanelGroupTypes } from '../../../libs/video/PanelGroupTypes';
import ApplicationStore from '../../../stores/ApplicationStore';
import { stateContainer } from '../../../stores/container';
import { getPageDimensions } from '../../../stores/container/common';
import PanelStore from '../../../stores/PanelStore';
import { Toggle } from '../../inputs/Toggle';
import { Dialog } from '../Dialog';
import { Scrollbars } from '../Scrollbars';
import { BasePage } from './BasePage';
import { Page } from './Page';

beforeEach(() => ApplicationActions.resetAllData());

type AreaProps = { width?: number; height?: number; children: ReactNode };
const Area = ({ width = 400, height = 600, children }: AreaProps) => (
  <div style={{ width, height }}>{children}</div>
);

/** As many as it takes until a change of size has been measured. */
async function passFrames() {
  for (let frame = 0; frame < 3; frame += 1) await new Promise(requestAnimationFrame);
}

describe('measuring', () => {
  test.each([
    { width: 500, height: 400, isLandscape: true },
    { width: 400, height: 500, isLandscape: false },
    { width: 400, height: 400, isLandscape: false },
  ])(
    'content of $width by $height pixels: landscape is $isLandscape',
    async ({ width, height, isLandscape }) => {
      ApplicationActions.setIsLandscape(!isLandscape);
      render(
        <Area width={width} height={height + 48}>
          <BasePage header="Live">Content</BasePage>
        </Area>,
      );
      expect(getPageDimensions(stateContainer.getState())).toEqual({ top: 0, left: 0, width, height });
      await expect.poll(ApplicationStore.isLandscape).toBe(isLandscape);
    },
  );

  test('a change of size is told, a page that is hidden is not', async () => {
    const draw = (width: number, height: number) => (
      <Area width={width} height={height}>
        <BasePage footer={<div style={{ height: 56 }}>Talk</div>}>Content</BasePage>
      </Area>
    );
    const { redraw } = render(draw(400, 600));
    redraw(draw(0, 600));
    redraw(draw(600, 400));
    await expect
      .poll(() => getPageDimensions(stateContainer.getState()))
      .toMatchObject({ width: 600, height: 344 });

    redraw(draw(0, 0));
    await passFrames();
    expect(getPageDimensions(stateContainer.getState())).toMatchObject({ width: 600, height: 344 });
  });
});

/** A drag of several steps, as quick as the clock of its events says, however busy the machine is. */
function drag(
  element: Element,
  { x, y }: { x: number; y: number },
  duration: number,
  { isPrimary = true, rest = 0 } = {},
) {
  const steps = 5;
  for (let step = 0; step <= steps + 1; step += 1) {
    const part = Math.min(step, steps) / steps;
    const type = ['pointerdown', ...Array<string>(steps).fill('pointermove'), 'pointerup'][step] ?? '';
    const at = { clientX: 100 + x * part, clientY: 100 + y * part };
    const isDown = type !== 'pointerup';
    const buttons = isDown ? 1 : 0;
    const event = new PointerEvent(type, { bubbles: true, pointerId: 1, isPrimary, buttons, ...at });
    const time = (duration * step) / (steps + 1) + (isDown ? 0 : rest);
    Object.defineProperty(event, 'timeStamp', { value: 1000 + time });
    element.dispatchEvent(event);
  }
}

describe('the swipe that opens the navigation drawer', () => {
  test.each([
    { what: 'to the right', by: { x: 80, y: 10 }, duration: 120, opens: true },
    { what: 'that is short', by: { x: 50, y: 0 }, duration: 60, opens: false },
    { what: 'that is slow', by: { x: 200, y: 0 }, duration: 260, opens: false },
    { what: 'that stops before it ends', by: { x: 80, y: 0 }, duration: 120, rest: 60, opens: false },
    { what: 'to the left', by: { x: -80, y: 0 }, duration: 120, opens: false },
    { what: 'that goes down as well', by: { x: 90, y: 90 }, duration: 120, opens: false },
    { what: 'by a second finger', by: { x: 80, y: 10 }, duration: 120, isPrimary: false, opens: false },
  ])('a drag $what: $opens', ({ by, duration, opens, ...how }) => {
    render(<BasePage header="Live">Content</BasePage>);
    drag(page.getByText('Content').element(), by, duration, how);
    expect(ApplicationStore.getNavigationDrawerState()).toBe(opens);
  });

  test('is left to what has swipes of its own, to open dialogs, and to pages that forbid it', () => {
    const { redraw } = render(
      <BasePage header="Live">
        <Toggle label="Sound" />
        <input aria-label="Name" />
        <Dialog>Really?</Dialog>
      </BasePage>,
    );
    const others = [page.getByRole('switch'), page.getByLabelText('Name'), page.getByText('Really?')];
    for (const other of others) drag(other.element(), { x: 80, y: 0 }, 120);
    redraw(<BasePage disableSwipe>Content</BasePage>);
    drag(page.getByText('Content').element(), { x: 80, y: 0 }, 120);
    expect(ApplicationStore.getNavigationDrawerState()).toBe(false);
  });

  test('is none when a mouse has marked a text with it', () => {
    render(<BasePage header="Live">Content</BasePage>);
    const content = page.getByText('Content').element();
    getSelection()?.selectAllChildren(content);
    drag(content, { x: 80, y: 0 }, 120);
    expect(ApplicationStore.getNavigationDrawerState()).toBe(false);
  });

  test('works with a real finger on whatever scrolls in a page', async () => {
    render(
      <Area>
        <BasePage>
          <Scrollbars>
            <p style={{ height: 2000 }}>Content</p>
          </Scrollbars>
        </BasePage>
      </Area>,
    );
    const content = page.getByRole('main').element();
    await expect
      .poll(async () => {
        await finger.drag(content, { x: 150, y: 0 }); // a busy machine may need several tries
        return ApplicationStore.getNavigationDrawerState();
      })
      .toBe(true);
  });
});

test('full screen takes the header away and leaves the footer', async () => {
  render(
    <BasePage header={<p>Header</p>} footer={<p>Footer</p>}>
      Content
    </BasePage>,
  );
  await expect.element(page.getByText('Header')).toBeVisible();
  UiStateActions.setFullScreen(true);
  await expect.element(page.getByText('Header')).not.toBeInTheDocument();
  await expect.element(page.getByText('Footer')).toBeVisible();
});

type LiveToolbarProps = { groupId: string; focusSlot?: number };
const LiveToolbar = (_: LiveToolbarProps) => <button type="button">Share</button>;

describe('a camera of the live page in focus', () => {
  /** @param height of the whole page */
  const livePage = (height: number, focusSlot?: number) => (
    <Area width={600} height={height}>
      <BasePage header={<LiveToolbar groupId={PanelGroupTypes.live} focusSlot={focusSlot} />}>Video</BasePage>
    </Area>
  );
  const renderLivePage = (height: number, focusSlot?: number) => render(livePage(height, focusSlot));
  const showScrollView = () =>
    PanelActions.setLayout({ id: PanelGroupTypes.live, layout: new KZWEB2.Layout('ScrollView Layout') });
  const heightOfVideo = () => page.getByRole('main').element().clientHeight;

  test.each([
    { who: 'a finger', tap: finger.tap },
    { who: 'a mouse', tap: (video: Element) => userEvent.click(video) },
  ])('takes the whole height, and $who calls the tool bar over it for a while', async ({ tap }) => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    startFakePhone();
    fakeScreen(600, 400);
    showScrollView();
    PanelActions.setShowAssociationBar(true);
    const { redraw } = renderLivePage(400, 0);
    const bar = page.getByRole('banner');
    const video = page.getByRole('main').element();

    await expect.poll(heightOfVideo).toBe(400);
    expect(video.parentElement).toHaveStyle({ backgroundColor: 'rgb(0, 0, 0)' });
    await expect.poll(PanelStore.getShowAssociationBar).toBe(false);
    await expect.element(bar).toHaveStyle({ opacity: '0' });

    await tap(video);
    await expect.element(bar).toHaveStyle({ opacity: '0.8' });
    await expect.poll(PanelStore.getShowAssociationBar).toBe(true);

    redraw(livePage(400));
    redraw(livePage(400, 0));
    await expect.poll(PanelStore.getShowAssociationBar).toBe(false);

    await tap(video);
    await expect.poll(PanelStore.getShowAssociationBar).toBe(true);
    await tap(video);
    await expect.poll(PanelStore.getShowAssociationBar).toBe(false);

    await tap(video);
    await expect.poll(PanelStore.getShowAssociationBar).toBe(true);
    vi.advanceTimersByTime(UxConstants.timeout.slowest);
    await expect.poll(PanelStore.getShowAssociationBar).toBe(false);
    await expect.element(bar).toHaveStyle({ opacity: '0' });

    drag(video, { x: 80, y: 0 }, 120);
    expect(ApplicationStore.getNavigationDrawerState()).toBe(false);
  });

  test('keeps the tool bar for whoever has called it by key or screen reader', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    startFakePhone();
    showScrollView();
    render(
      <Area width={600} height={400}>
        <BasePage groupId={PanelGroupTypes.live} focusSlot={0} header="Live">
          <button type="button">Gate</button>
        </BasePage>
      </Area>,
    );
    await expect.poll(heightOfVideo).toBe(400);
    page.getByRole('button', { name: 'Gate' }).element().focus();
    await userEvent.keyboard('{Enter}');
    await expect.poll(PanelStore.getShowAssociationBar).toBe(true);
    vi.advanceTimersByTime(UxConstants.timeout.slowest);
    await expect.element(page.getByRole('banner')).toHaveStyle({ opacity: '0.8' });
    expect(PanelStore.getShowAssociationBar()).toBe(true);
  });

  test('stays in focus when the tool bar is wrapped, since the page tells of it', async () => {
    startFakePhone();
    showScrollView();
    const header = (
      <div>
        <LiveToolbar groupId={PanelGroupTypes.live} focusSlot={0} />
      </div>
    );
    render(
      <Area width={600} height={400}>
        <BasePage header={header} groupId={PanelGroupTypes.live} focusSlot={0}>
          Video
        </BasePage>
      </Area>,
    );
    await expect.poll(heightOfVideo).toBe(400);
  });

  test('keeps its orientation where only the tool bar makes the difference', async () => {
    startFakePhone();
    showScrollView();
    renderLivePage(620, 0); // 572 pixels below the tool bar
    await expect.poll(heightOfVideo).toBe(620);
    await passFrames();
    expect(heightOfVideo()).toBe(620);
    await passFrames();
    expect(heightOfVideo()).toBe(620);
    expect(ApplicationStore.isLandscape()).toBe(true);
  });

  test.each([
    { where: 'in a browser', isPhone: false, height: 400, focusSlot: 0 },
    { where: 'in portrait', isPhone: true, height: 800, focusSlot: 0 },
    { where: 'without a camera', isPhone: true, height: 400, focusSlot: undefined },
  ])('$where the tool bar stays above the video', async ({ isPhone, height, focusSlot }) => {
    if (isPhone) startFakePhone();
    showScrollView();
    ApplicationActions.setIsLandscape(height > 600);
    renderLivePage(height, focusSlot);
    await expect.poll(ApplicationStore.isLandscape).toBe(height < 600);
    await expect.poll(heightOfVideo).toBe(height - 48);
  });
});

test('a soft keyboard leaves the field that is typed into in sight, and the measured page as it is', async () => {
  playHabit(coverPageForField);
  await page.viewport(390, 700);
  render(
    <Area width={390} height={700}>
      <Page header="Server">
        <p style={{ height: 600 }}>Text</p>
        <input type="text" aria-label="Name" />
      </Page>
    </Area>,
  );
  const field = page.getByLabelText('Name').element() as HTMLElement;
  const measured = getPageDimensions(stateContainer.getState());

  field.focus();

  expect(field.getBoundingClientRect().bottom).toBeLessThanOrEqual(350);
  await passFrames();
  expect(getPageDimensions(stateContainer.getState())).toEqual(measured);
});

test('the keyboard of the application beside it takes no room from the page', () => {
  playHabit(coverPage);
  render(
    <Area>
      <Page header="Live">
        <button type="button" style={{ height: '100%' }}>
          Gate
        </button>
      </Page>
    </Area>,
  );
  const gate = page.getByRole('button', { name: 'Gate' }).element() as HTMLElement;
  const { height } = gate.getBoundingClientRect();
  gate.focus();
  expect(gate.getBoundingClientRect().height).toBe(height);
});
