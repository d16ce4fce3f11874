/*
 * Checks in a browser how a player chooses its stream, follows its group, survives errors of the
 * application and sizes its picture. Viewers build the panels and keep the states and frames that
 * players report, and Renderer supplies the settings around them. Most tests stream from the
 * cameras of a test room, while the cases without a usable source and the one on layout need no
 * server.
 */
import { createPortal } from 'react-dom';
import { describe, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import {
  type EngineId,
  PlayerGroup,
  type RendererContextWrapperProps,
  type ROI,
  type Source,
} from '../index';
import { liveSource } from '../page/sources';
import { fieldsAskedOf, render, startTestRoom, urls } from '../testing/testRoom';
import { Renderer, Viewer } from '../testing/Viewer';

type Select = RendererContextWrapperProps['onSelectSource'];

/**
 * Stands in where the outcome is settled before anything is fetched: its candidates are either
 * unplayable or not chosen.
 */
const nowhere = { host: 'http://127.0.0.1:1/', session: '', id: 1, fps: 15 };
/**
 * The one engine enabled here, so websocket candidates drop out before the choice.
 */
const POLLING: EngineId[] = ['live/x-kzws-JPEG/http-polling'];

describe('the choice', () => {
  test.each<{ when: string; sources?: Source[]; select?: Select; state: string }>([
    { when: 'there is no list yet', state: 'noVideo' },
    { when: 'the list is empty', sources: [], state: 'noSource' },
    {
      when: 'no candidate has an enabled engine',
      sources: [liveSource('websocket-jpeg', nowhere)],
      state: 'noSource',
    },
    {
      when: 'none is chosen',
      sources: [liveSource('http-polling-jpeg', nowhere)],
      select: () => null,
      state: 'noSource',
    },
  ])('the overlay says $state when $when', async ({ sources, select = ([first]) => first, state }) => {
    const viewer = new Viewer();
    render(
      <Renderer playbackEngines={POLLING} onSelectSource={select}>
        {viewer.panel(sources, { renderPlaybackStateOverlay: (shown) => `It says ${shown}` })}
      </Renderer>,
    );
    await expect.element(page.getByText(`It says ${state}`)).toBeVisible();
    // The state is reported once, and "noVideo" too, although the player already starts with it.
    expect(viewer.states).toEqual([state]);
  });

  test('is asked once the panel has a size, after a failure, in another size and for a new list, and at no other time', async () => {
    const { camera } = await startTestRoom();
    const viewer = new Viewer();
    // The test counts on the first camera failing, so that the choice has to be made again without
    // it.
    const [broken, good] = [
      liveSource('http-polling-jpeg', camera(99)),
      liveSource('http-polling-jpeg', camera()),
    ];
    const sources = [liveSource('websocket-h264', camera()), broken, good];
    const select = vi.fn<Select>(([first]) => first);
    // Each drawing passes a new array of engines and a new callback. Neither may start the player
    // anew, or extra calls would turn up below.
    const draw = (list: Source[], width: number) => (
      <Renderer playbackEngines={[...POLLING]} onSelectSource={(...choice) => select(...choice)}>
        {viewer.panel(list, {}, { width, height: 100 })}
      </Renderer>
    );
    const { redraw } = render(draw(sources, 0));
    // With a width of 0 there is nothing to choose for, so the callback must not have been asked
    // yet.
    await viewer.reaches('noVideo');
    redraw(draw(sources, 150));
    await viewer.nextFrames();
    redraw(draw(sources, 200));
    // The surface has twice the panel's layout size here: 200 wide becomes 400.
    await expect.poll(() => select.mock.lastCall?.[1]).toBe(400);
    redraw(draw([good], 200));
    await expect.poll(() => select.mock.calls.length).toBe(4);
    // Ten more frames give a needless further call the time to show up.
    await viewer.nextFrames(10);

    // In turn: the first size, the failure of the broken one, the new width and the new list. The
    // websocket candidate is never offered, and the broken one does not return with the new width.
    expect(select.mock.calls).toEqual([
      [[broken, good], 300, 200],
      [[good], 300, 200],
      [[good], 400, 200],
      [[good], 400, 200],
    ]);
    // The comparison above goes by content; this one makes sure that the application gets back its
    // own object.
    expect(select.mock.calls[0]?.[0][1]).toBe(good);
  });
});

// React hands context through a portal, so the preview belongs to the group although its element
// lies elsewhere in the page.
test('a player in a portal follows its group, also with the list of another', async () => {
  const { demo, camera } = await startTestRoom();
  const [panel, preview] = [new Viewer(), new Viewer()];
  const sources = [liveSource('websocket-jpeg', camera())];
  const draw = (speed: number) => (
    <Renderer>
      <PlayerGroup speed={speed}>
        {panel.panel(sources)}
        {createPortal(preview.panel(sources), document.body)}
      </PlayerGroup>
    </Renderer>
  );
  const { redraw } = render(draw(1));
  await Promise.all([panel.nextFrames(), preview.nextFrames()]);
  redraw(draw(0));
  // Both streams have to end; a preview that missed the new speed would keep one open.
  await expect.poll(() => demo.openStreams()).toBe(0);
});

test('an error in a callback of the application is reported, and the stream goes on', async () => {
  const { camera } = await startTestRoom();
  // Silenced, so that the expected errors don't fail the run.
  const reportError = vi.spyOn(window, 'reportError').mockReturnValue();
  onTestFinished(() => reportError.mockRestore());
  const viewer = new Viewer();
  const onFrame = () => {
    throw new Error('Oops');
  };
  render(<Renderer>{viewer.panel([liveSource('websocket-jpeg', camera())], { onFrame })}</Renderer>);
  // More than one report shows that frames kept coming after the first throw.
  await expect.poll(() => reportError.mock.calls.length).toBeGreaterThan(2);
  expect(viewer.states).toEqual(['awaiting', 'ok']);
});

describe('drawing', () => {
  // Regions are given in ten-thousandths of the panel: this one is half as wide and high, which
  // makes a zoom of 2.
  const half: ROI = { left: 2500, top: 5000, width: 5000, height: 5000 };

  // Panels count double in pixels, times the zoom. A panel of 160 gives 320 × 320, into which 640
  // × 360 fits as 320 × 180; a panel of 100 with the half region gives 400 × 400, hence 400 × 225.
  // No more than the camera's own size is asked for. The lines of a 704 × 240 picture are doubled
  // in drawing: in 800 × 240 pixels its full shape of 704 × 480 fits as 352 × 240, so 352 × 120 is
  // asked for.
  test.each([
    { own: [640, 360], panel: [160, 160], asked: ['320', '180'], canvas: [320, 180] },
    { own: [640, 360], panel: [100, 100], roi: half, asked: ['400', '225'], canvas: [400, 225] },
    { own: [640, 360], panel: [400, 400], asked: ['640', '360'], canvas: [640, 360] },
    { own: [], panel: [160, 160], asked: [undefined, undefined], canvas: [320, 180] },
    // With half the lines, whole and made smaller; and a wide picture that only looks like one.
    { own: [704, 240], panel: [400, 400], asked: ['704', '240'], canvas: [704, 480] },
    { own: [704, 240], panel: [400, 120], asked: ['352', '120'], canvas: [352, 240] },
    { own: [1280, 480], panel: [320, 320], asked: ['640', '240'], canvas: [640, 240] },
  ])(
    'a camera of $own in a panel of $panel is asked for in $asked and drawn in $canvas',
    async ({ own, panel, roi, asked, canvas }) => {
      const { demo, camera } = await startTestRoom();
      const viewer = new Viewer();
      const source = liveSource('http-polling-transcoded-jpeg', {
        ...camera(),
        width: own[0],
        height: own[1],
      });
      render(
        <Renderer>
          {viewer.panel([source], { roi }, { width: panel[0] ?? 0, height: panel[1] ?? 0 })}
        </Renderer>,
      );
      await viewer.nextFrames(1);
      // The first request must already carry the right size, as it is the one looked at.
      const [fields] = await fieldsAskedOf(demo, urls.video);
      expect([fields?.w, fields?.h]).toEqual(asked);
      expect([viewer.frame?.width, viewer.frame?.height]).toEqual(canvas);
    },
  );

  // There is no list and so no frame; the place of the canvas follows from the layout alone.
  test('the region is a part of the panel, bars included, and needs no new frame', () => {
    const { container } = render(
      <Renderer>{new Viewer().panel(undefined, { roi: half }, { width: 200, height: 100 })}</Renderer>,
    );
    const panel = container.getBoundingClientRect();
    const canvas = container.querySelector('canvas');
    expect(canvas).toHaveStyle({ objectFit: 'contain' });
    // The zoom of 2 makes the panel of 200 × 100 a box of 400 × 200. The region starts at a
    // quarter of its width and half its height, so the box moves 100 to the left and 100 up.
    expect(canvas?.getBoundingClientRect()).toMatchObject({
      x: panel.x - 100,
      y: panel.y - 100,
      width: 400,
      height: 200,
    });
  });
});
