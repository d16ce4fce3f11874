/*
 * Draws overlays over a panel in a real browser and checks what is seen: coloured frames,
 * on-screen text, the mark of a slow connection and the cover of an inactive panel. Tests feed the
 * stores through actions, as the application does, and then read the text, computed styles or
 * pixels of the result. Where a change reaches the page later, they poll for it; where nothing may
 * change, they let a turn pass before they look. Store state that a test changes outlives its
 * panel, so some tests put it back when they finish.
 */
import { sum } from 'es-toolkit';
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addService } from '../../../../test/browser/addService';
import { coloursAtEdge } from '../../../../test/browser/coloursAtEdge';
import { nextTurn } from '../../../../test/browser/connectedSite';
import { listRecorder } from '../../../../test/browser/knownRecorders';
import { photograph } from '../../../../test/browser/photograph';
import { playContrastTheme } from '../../../../test/browser/playContrastTheme';
import { playHabit } from '../../../../test/browser/playHabit';
import { render } from '../../../../test/browser/render';
import { enlargeDrawnText } from '../../../../test/inside/habits/text';
import * as KZWEB2 from '../../api-v2';
import ApplicationActions from '../actions/ApplicationActions';
import CameraActions from '../actions/CameraActions';
import EventMonitoringActions from '../actions/EventMonitoringActions';
import FrameActions from '../actions/FrameActions';
import PanelActions from '../actions/PanelActions';
import ServerActions from '../actions/ServerActions';
import ServiceActions from '../actions/ServiceActions';
import { BasePage } from '../common/components/page/BasePage';
import { Icons } from '../common/icons/Icons';
import { askForState, stateKeys } from '../libs/stateReports';
import { Content, FontColor, type OsdSettings, Position } from '../libs/video/OSD';
import { PanelSelectionTypes } from '../libs/video/PanelSelectionTypes';
import { PanelButton } from '../panels/PanelButton';
import { AddressType } from '../types/AddressType';
import { Camera } from '../types/Camera';
import { AssociationArea } from './association/AssociationArea';
import { CameraOSD } from './CameraOSD';
import { PanelColorDefaultTypes } from './FrameBorderColors';
import { getOverlays } from './getOverlays';
import { LiveCameraFrameBorder } from './LiveCameraFrameBorder';
import { OverlayContainer } from './OverlayContainer';
import type { Overlay, OverlayProps } from './OverlayProps';
import { PanelGroupFrameBorder } from './PanelGroupFrameBorder';
import { VideoThrottleOverlay } from './VideoThrottleOverlay';

/**
 * The cast only satisfies the types: both are undefined until beforeEach has run, so they can't be
 * used while the tests are being collected, for example in a table of cases.
 */
let { server, camera } = {} as ReturnType<typeof listRecorder>;
// Tests change the recorder's time offset and the names of its cameras, so each gets a newly
// listed one.
beforeEach(() => {
  ({ server, camera } = listRecorder(addService('http://gate.example')));
});

/** A panel of 400 px with these overlays, as a page shows it. */
const panelOf = (shown: Camera, overlays: readonly Overlay[], width = 400) => (
  <div style={{ position: 'relative', containerType: 'size', width, height: 300 }}>
    <OverlayContainer id="live" camera={shown} slot={0} overlays={overlays} />
  </div>
);

/**
 * Stands for whatever lies further in. Its text shows up in textContent as long as the overlays
 * around it still draw their children.
 */
const Inner = () => <b>inner</b>;
const INNER = <Inner key="inner" />;

/** Covers all of a panel. */
const Cover = () => <div style={{ position: 'absolute', inset: 0 }} />;

/** 100 px wide, along the left edge. */
const SideBar = ({ children }: Partial<OverlayProps>) => (
  <AssociationArea bar={<div style={{ gridArea: 'left', width: 100 }} />}>{children}</AssociationArea>
);

/** A view of the camera's picture that its recorder has made, with an id of its own. */
function viewOf(shown: Camera): Camera {
  // The id 99 differs from that of the source camera, so a status reported for camera 1 can reach
  // this view only by way of sourceCamera.
  const view = new KZWEB2.Camera(server, 99);
  view.sourceCamera = shown.source as KZWEB2.Camera;
  return new Camera(view);
}

describe('a frame', () => {
  // Turns a computed colour into the notation of the constants: "rgb(215, 122, 0)" gives
  // "#d77a00". The padding keeps the 0 as two digits.
  const toHex = (color = '') =>
    `#${(color.match(/\d+/g) ?? []).map((part) => Number(part).toString(16).padStart(2, '0')).join('')}`;
  // A missing frame counts as the colour for none, so that tests can compare both in the same way.
  const colorIn = (container: HTMLElement) => {
    const frame = container.querySelector('[data-color]');
    return frame ? toHex(getComputedStyle(frame).borderColor) : PanelColorDefaultTypes.none;
  };
  // Reports a status for camera 1 alone, whichever panels are drawn.
  const report = (motion: boolean, loss: boolean) => {
    const item = new KZWEB2.StatusCameraItem(camera(1).source as KZWEB2.Camera, motion, loss);
    askForState().answer(stateKeys.cameras(server));
    ServerActions.fetchStatusSuccess(server, new KZWEB2.Status(server, [item]));
  };

  // With motion and loss at once, loss decides the colour.
  test.each([
    { motion: true, loss: false, color: PanelColorDefaultTypes.motion },
    { motion: false, loss: true, color: PanelColorDefaultTypes.loss },
    { motion: true, loss: true, color: PanelColorDefaultTypes.loss },
    { motion: false, loss: false, color: PanelColorDefaultTypes.none },
  ])(
    'has the colour "$color" for motion $motion and loss $loss, also around a fisheye view',
    async (reported) => {
      const overlays = [<LiveCameraFrameBorder key="border" />, INNER];
      const panel = render(panelOf(camera(1), overlays));
      const view = render(panelOf(viewOf(camera(1)), overlays));
      // Before the first report there is no colour, so what is polled for below comes from the
      // report.
      expect(colorIn(panel.container)).toBe('');
      report(reported.motion, reported.loss);
      await expect
        .poll(() => [panel, view].map(({ container }) => colorIn(container)))
        .toEqual([reported.color, reported.color]);
      // The frame wraps the inner overlay and must go on drawing it.
      expect(panel.container.textContent).toBe('inner');
    },
  );

  test('is seen over whatever covers the panel', async () => {
    const { container } = render(
      panelOf(camera(1), [<LiveCameraFrameBorder key="border" />, <Cover key="cover" />]),
    );
    report(true, false);
    await expect.poll(() => colorIn(container)).not.toBe('');
    // elementFromPoint passes over elements that ignore the pointer. Once all of them accept it,
    // the element found is the one on top, so the cover would be found if it lay over the frame.
    for (const part of container.querySelectorAll('div')) part.style.pointerEvents = 'auto';
    const { left, top } = container.getBoundingClientRect();
    // One pixel in from the corner is still on the border of the frame.
    expect(document.elementFromPoint(left + 1, top + 1)).toHaveAttribute('data-color');
  });

  test('leaves the ring of a panel that has the focus in sight', async () => {
    const { container } = render(
      <div style={{ position: 'relative', width: 400, background: '#000000' }}>
        {panelOf(camera(1), [<LiveCameraFrameBorder key="border" />])}
        <PanelButton groupId="live" slot={0} camera={camera(1)} ref={null} />
      </div>,
    );
    report(true, false);
    await expect.poll(() => colorIn(container)).not.toBe('');
    // The focus comes by the keyboard, because browsers may leave out the ring for a focus set in
    // another way.
    await userEvent.tab();
    const colours = await coloursAtEdge(page.getByRole('button').element());
    // The frame comes first, then the white of the ring, then the black background of the wrapper.
    // If the frame hid the ring, white would be missing.
    expect(colours).toEqual([PanelColorDefaultTypes.motion, '#ffffff', '#000000']);
  });

  test('keeps its colour in a contrast theme', async () => {
    await playContrastTheme();
    const { container } = render(
      <BasePage groupId="live">{panelOf(camera(1), [<LiveCameraFrameBorder key="border" />])}</BasePage>,
    );
    report(false, true);
    await expect.poll(() => colorIn(container)).not.toBe('');
    const [frame] = container.querySelectorAll('[data-color]');
    // colorIn was only used to wait for the frame. A contrast theme may replace border colours, so
    // the colour is checked at the edge of the drawn element.
    expect(frame && (await coloursAtEdge(frame))[0]).toBe(PanelColorDefaultTypes.loss);
  });

  test('around the group is there while an event is seen, and not for one that is only heard', async () => {
    const event = new KZWEB2.EventMonitorLinkEvent();
    const { container } = render(
      <OverlayContainer id="live" overlays={[<PanelGroupFrameBorder key="group" />]} />,
    );
    EventMonitoringActions.hearEvent({ event });
    // Polling for a missing frame would succeed at once, before the action could have had an
    // effect. A turn is given first, so that a frame drawn by mistake would be there.
    await nextTurn();
    expect(colorIn(container)).toBe('');
    EventMonitoringActions.showEvent({ event });
    await expect.poll(() => colorIn(container)).toBe('#d77a00');
    // The end of what is heard must not take away the frame of the event still on show; only the
    // return to live does.
    EventMonitoringActions.hearEvent({});
    await nextTurn();
    expect(colorIn(container)).toBe('#d77a00');
    EventMonitoringActions.restoreLive();
    await expect.poll(() => colorIn(container)).toBe('');
  });
});

describe('on-screen text', () => {
  const font: OsdSettings['font'] = {
    name: 'Arial',
    size: 9,
    color: FontColor.yellow,
    style: 'normal',
    weight: 'bold',
    family: 'swiss',
  };
  // The time is listed before the name, yet the tests expect the name as the first part: the order
  // given here doesn't decide the order drawn.
  const settings: OsdSettings = {
    position: Position.topLeft,
    content: [Content.time, Content.name, Content.date],
    font,
    lastUpdated: new Date(),
  };

  /** Noon in Greenwich, on a recorder that is five and a half hours ahead. */
  const noon = new Date('2025-12-04T12:00:07Z');
  // The frame is a stub of 4 by 3 that draws nothing, since only its time matters to the text.
  const showFrame = (time = noon, item = camera(1)) =>
    FrameActions.setFrame({
      id: 'live',
      slot: 0,
      item,
      time,
      frame: { width: 4, height: 3, drawOn() {}, moveTo() {} },
    });

  // Puts the settings and the camera into the stores before it renders, so that the first drawing
  // has them already. The line is looked up anew at each call, and getText gives undefined while
  // there is none.
  function write(
    changes: Partial<OsdSettings> = {},
    width?: number,
    overlays: readonly Overlay[] = [<CameraOSD key="osd" />, INNER],
  ) {
    const shown = camera(1);
    // With 5.5 hours added, 12:00:07 in Greenwich is expected as 05:30:07 PM.
    server.gmtOffset = 5.5;
    CameraActions.osdSuccess({ osd: { ...settings, ...changes }, key: shown.key });
    PanelActions.setCamera({ id: 'live', slot: 0, camera: shown });
    const panel = render(panelOf(shown, overlays, width));
    const line = () => panel.container.querySelector('p');
    return { ...panel, line, getText: () => line()?.textContent?.trim() };
  }

  // The text is read straight after each frame, without polling, so the time has to be written
  // before setFrame returns.
  test('names the camera at once, and the time with the first frame', () => {
    const { getText } = write({ content: Object.values(Content) });
    expect(getText()).toBe('Camera 1 (GMT+5:30)');
    showFrame();
    expect(getText()).toBe('Camera 1 12/04/2025 05:30:07 PM (GMT+5:30)');
    // The first of these frames is at 7.999 seconds, the second at 8.000. They differ by a
    // millisecond, but the second one starts a new second and has to change the text.
    showFrame(new Date(noon.getTime() + 999));
    showFrame(new Date(noon.getTime() + 1000));
    expect(getText()).toBe('Camera 1 12/04/2025 05:30:08 PM (GMT+5:30)');
  });

  test('also tells the recorder of a camera that has a namesake, as soon as that is listed', async () => {
    const { getText } = write({ content: [Content.name, Content.timezone] });
    expect(getText()).toBe('Camera 1 (GMT+5:30)');
    // The second recorder has a camera of the same name, so the name alone no longer tells the two
    // apart and the recorder's is added.
    listRecorder(server.service, '2');
    await expect.poll(getText).toBe('Camera 1 (GMT+5:30) - Recorder 1');
  });

  test.each<{ what: string; changes?: Partial<OsdSettings>; osd?: boolean }>([
    { what: 'a camera that has none', changes: { position: Position.none } },
    { what: 'a camera whose text says nothing', changes: { content: [] } },
    { what: 'a group that shows none', osd: false },
  ])('is missing for $what, and what lies further in stays', ({ changes, osd = true }) => {
    const setOsd = (isShown: boolean) =>
      PanelActions.setDisplay({ id: 'live', display: { osd: isShown, ptz: false } });
    setOsd(osd);
    // The display setting belongs to the group and not to the drawn panel, so without this the
    // text would stay off for the tests that follow.
    onTestFinished(() => setOsd(true));
    // Exactly "inner" means both that no text is drawn and that the overlay still passes on its
    // children.
    expect(write(changes).container.textContent).toBe('inner');
  });

  test('is as large as the camera wants and the panel allows, but never smaller than 8 px', () => {
    // Draws a panel of its own for each size and removes it again, so that only one is measured at
    // a time. A part is cut when its content is wider than its box.
    const sizeAt = (size: number, width: number, overlays?: readonly Overlay[]) => {
      const { line, unmount } = write({ font: { ...font, size } }, width, overlays);
      showFrame();
      const element = line();
      if (!element) throw new Error('There is no text.');
      const fontSize = Number.parseFloat(getComputedStyle(element).fontSize);
      const isCut = [...element.children].some(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth);
      unmount();
      return { fontSize, isCut };
    };
    // Sizes are in points: 9 pt make 12 px. 3 pt would make 4 px and are raised to 8. 90 pt would
    // make 120 px, far too wide for this panel, so the text shrinks until nothing is cut.
    expect(sizeAt(9, 400)).toEqual({ fontSize: 12, isCut: false });
    expect(sizeAt(3, 400)).toEqual({ fontSize: 8, isCut: false });
    const fitted = sizeAt(90, 400);
    expect(fitted.isCut).toBe(false);
    expect(fitted.fontSize).toBeGreaterThan(18);
    // In a panel of 100 px, 9 pt no longer fit at 12 px, and the lower limit applies again.
    expect(sizeAt(9, 100).fontSize).toBe(8);

    const besideBar = sizeAt(90, 400, [<SideBar key="side-bar" />, <CameraOSD key="osd" />]);
    expect(besideBar.isCut).toBe(false);
    // The bar takes 100 of the 400 px. Fitted text grows with its room less 14 px, so the ratio is
    // 286 / 386, about 0.74.
    expect(besideBar.fontSize / fitted.fontSize).toBeCloseTo((300 - 14) / (400 - 14), 2);
  });

  test('fills its panel to the end where the phone draws all text larger', () => {
    playHabit(enlargeDrawnText);
    // No other test here uses italics, so no width measured before the text was enlarged can be
    // reused.
    const { line } = write({ font: { ...font, size: 90, style: 'italic' } }); // what was measured is remembered
    showFrame();
    const parts = [...(line()?.children ?? [])];
    expect(parts.map(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)).toEqual([false, false]);
    // Not being cut would also hold for text that is far too small. The parts must therefore fill
    // more than 360 of the 400 px as well.
    expect(sum(parts.map((part) => part.getBoundingClientRect().width))).toBeGreaterThan(360);
  });

  // The live grid's own overlays are used, because the text has to make room for another overlay
  // among them.
  test('begins below the bar of a panel that can be chosen for a search', async () => {
    PanelActions.setSelection({ id: 'live', selectionId: PanelSelectionTypes.search, slots: [] });
    onTestFinished(() =>
      PanelActions.removeSelection({ id: 'live', selectionId: PanelSelectionTypes.search }),
    );
    const { line, container } = write({}, 400, getOverlays(false));
    // The bar must be on the page before its lower edge can be compared with the top of the text.
    await expect.element(page.getByRole('checkbox')).toBeVisible();
    const bar = container.querySelector('[role="checkbox"] > *')?.getBoundingClientRect();
    expect(bar?.height).toBeGreaterThan(0);
    expect(line()?.getBoundingClientRect().top).toBeGreaterThanOrEqual(bar?.bottom ?? 0);
  });

  // The flags stand for the name and then the clock. At 100 px only the clock is cut; a name of
  // several hundred characters is cut as well. The tag in that name must appear as plain text.
  test.each([
    { name: 'Server Room', width: 400, isCut: [false, false] },
    { name: 'Server Room', width: 100, isCut: [false, true] },
    { name: `<img src=x>${'A long name '.repeat(40)}`, width: 400, isCut: [true, true] },
  ])('of "$name" has its clock give way first, in a panel of $width px', ({ name, width, isCut }) => {
    Object.assign(camera(1).source ?? {}, { name });
    const { line } = write({}, width);
    showFrame();
    const texts = [...(line()?.children ?? [])];
    expect(texts[0]?.textContent).toBe(name);
    expect(texts.map(({ scrollWidth, clientWidth }) => scrollWidth > clientWidth)).toEqual(isCut);
    // The parts take up the whole shortage themselves, so the line never runs over its own edge.
    expect(line()?.scrollWidth).toBe(line()?.clientWidth);
  });

  test('keeps the marks on its capitals, however small it is', async () => {
    Object.assign(camera(1).source ?? {}, { name: 'GİRİŞ Ẫ' });
    const { container, line } = write({ font: { ...font, size: 3 } }, 100);
    const shown = await photograph(container);
    // Lets the text overflow upwards and downwards while its sides stay clipped. If the second
    // picture equals the first, no mark above a capital was cut off before.
    for (const part of [line(), ...(line()?.children ?? [])])
      if (part instanceof HTMLElement) part.style.overflow = 'clip visible';
    expect(shown.data).toEqual((await photograph(container)).data);
  });
});

// Both conditions are needed: the service is reached through a relay, and the recorder's MAC
// address is in the fetched list. Recorder 2 has 00-02, which isn't listed; the external address
// fails although 00-01 is.
test.each([
  { type: AddressType.relay, recorder: '1', isMarked: true },
  { type: AddressType.relay, recorder: '2', isMarked: false },
  { type: AddressType.external, recorder: '1', isMarked: false },
])(
  'through the address of the kind $type, recorder $recorder is marked as slow: $isMarked',
  async (given) => {
    const source = new KZWEB2.Camera(new KZWEB2.Server(server.service, '', given.recorder), 1);
    source.server.macAddress = `00-0${given.recorder}`;
    const { container } = render(panelOf(new Camera(source), [<VideoThrottleOverlay key="throttle" />]));
    // Nothing is marked before an address has been chosen.
    expect(container.textContent).toBe('');
    ServiceActions.performAddressSelectionSuccess(server.service, {
      address: 'http://relay.example/',
      type: given.type,
    });
    ServiceActions.fetchAddressesSuccess(server.service, new KZWEB2.ServiceAddresses(), ['00-01']);
    await expect.poll(() => container.textContent).toBe(given.isMarked ? Icons.throttle : '');
  },
);

test('a panel that stands still since nobody has touched the device is covered beneath its text', async () => {
  // The inner overlay comes last in the list, so it lies beneath the cover. Its text has to remain
  // when the cover comes and goes.
  const { container } = render(panelOf(camera(1), [...getOverlays(false), INNER]));
  expect(container.textContent).toBe('inner');
  ApplicationActions.showInactivityTimeoutDialog(true);
  await expect.poll(() => container.textContent).toBe('Inactivity Timeoutinner');
  ApplicationActions.showInactivityTimeoutDialog(false);
  await expect.poll(() => container.textContent).toBe('inner');
});
