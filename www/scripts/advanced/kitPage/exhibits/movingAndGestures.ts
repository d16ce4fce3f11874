/*
 * Shows elements that can be resized, a window that also moves, and a field that reports gestures.
 * Everything is rendered first, since the helpers get elements that `find` looks up in `place`.
 * The sizes and gestures are written into the output inside the element concerned, except for the
 * window, which reports nothing.
 */
import { html, render } from 'lit-html';
import { makeMovable } from '../../kit/pointer/makeMovable';
import { makeResizable, type Resizing } from '../../kit/pointer/makeResizable';
import { recognizeGestures } from '../../kit/pointer/recognizeGestures';
import type { Exhibit } from '../Exhibit';

const boxStyle = 'position: relative; border: 1px solid var(--line-field)';

/** A window that moves and has two edges, a column whose edge has an outline, and a field that tells what it feels. */
function show(place: HTMLElement): void {
  render(
    html`
      <div class="cases">
        <span>An edge with an outline, also by arrow keys</span>
        <div id="column" style="${boxStyle}; width: 230px; height: 100px"><output></output></div>
        <span>An edge that is followed at once</span>
        <div id="live" style="${boxStyle}; width: 230px; height: 100px"><output></output></div>
        <span>Tap, double tap, hold</span>
        <div id="gestures" style="${boxStyle}; width: 460px; height: 100px"><output></output></div>
      </div>
      <section
        style="position: fixed; left: 600px; top: 450px; width: 300px; height: 200px; background: var(--surface-page); box-shadow: var(--shadow-floating)"
      >
        <h2 style="padding: 8px 16px; border-bottom: 1px solid var(--line); cursor: move; font: var(--type-name)">
          Moves by its title
        </h2>
      </section>
    `,
    place,
  );
  const find = (selector: string) => place.querySelector(selector) as HTMLElement;

  // Looks its output up once and gives back the callback, which serves for `onEnd` as well as for
  // `onStep`.
  const tellSize = (selector: string): Resizing['onStep'] => {
    const output = find(`${selector} output`) as HTMLOutputElement;
    return ({ width, height }) => {
      output.value = `${width} x ${height}`;
    };
  };
  // All three resizable elements share this edge. The limits are a function, so each call reads
  // the present width of the browser window: at 1280 pixels they are 160 and 640.
  const right = { label: 'Width', limits: () => [160, innerWidth / 2] as const };
  // Reports when the resizing ends, while the next one reports at each step.
  makeResizable(find('#column'), {
    edges: { right },
    outline: 'leftResizeHelper',
    onEnd: tellSize('#column'),
  });
  makeResizable(find('#live'), { edges: { right }, onStep: tellSize('#live') });

  const box = find('section');
  makeMovable(box, { handle: find('h2') });
  // Has the same right edge and a bottom one, whose upper limit is the full height of the browser
  // window.
  makeResizable(box, { edges: { right, bottom: { label: 'Height', limits: () => [120, innerHeight] } } });

  const gestures = find('#gestures');
  const told = find('#gestures output') as HTMLOutputElement;
  // The listeners below are for the events `tap`, `doubletap` and `hold`, which browsers don't
  // send by themselves.
  recognizeGestures(gestures);
  for (const name of ['tap', 'doubletap', 'hold'] as const) {
    gestures.addEventListener(name, ({ clientX, clientY, pointerType }) => {
      // Pointer positions can have fractions, so they are rounded for the text.
      told.value = `${name} at ${Math.round(clientX)}, ${Math.round(clientY)} by ${pointerType}`;
    });
  }
}

export default { title: 'Moving and gestures', show } satisfies Exhibit;
