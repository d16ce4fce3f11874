/*
 * Shows a tree of three sites with six cameras each, next to a panel that names the camera opened
 * last. Opening a row and dropping it on the panel both end in the same function, which writes the
 * name into the panel and marks the row.
 */
import { html, render } from 'lit-html';
import type * as KZWEB2 from '../../../api-v2';
import { makeDropTarget } from '../../kit/drag/dropTargets';
import { Tree } from '../../kit/tree/Tree';
import type { TreeRow } from '../../kit/tree/TreeRow';
import type { Exhibit } from '../Exhibit';

const sites = ['Depot', 'Mill', 'A very long name of a site, which the column cuts off'];

/** Rows that can be opened and dragged. The panel marks the one that it shows. */
function show(place: HTMLElement): void {
  render(
    html`
      <p class="note">A double click, a tap or Enter opens a camera. So does the space bar: once on it, once on the panel.</p>
      <div style="display: grid; grid-template: 400px / 230px 300px; gap: 16px; margin-top: 16px">
        <div style="overflow: auto; border: 1px solid var(--line)"><div></div></div>
        <output tabindex="0" style="position: relative; padding: 8px; background: #000; color: #fff">Panel</output>
      </div>
    `,
    place,
  );
  const panel = place.querySelector('output') as HTMLOutputElement;
  // The selector also counts ancestors outside of place. The inner box is found because place is
  // no div: if it were one, the scrolling box would match first.
  const tree = new Tree(place.querySelector('div > div > div') as HTMLElement, { label: 'Cameras' });
  const open = (name: string) => {
    panel.value = name;
    tree.mark(new Set([name]));
  };
  // The name serves as key and as mark, so it has to be unique in the tree. Names that end in 4
  // play a camera without a picture.
  const cameraOf = (name: string): TreeRow => ({
    key: name,
    name,
    picture: 'videocam',
    note: name.endsWith('4') ? '- (Video Loss)' : undefined,
    look: name.endsWith('4') ? 'camera-loss' : undefined,
    marks: [name],
    cargo: { kind: 'camera', camera: { name } as KZWEB2.Camera },
    onOpen: () => open(name),
  });
  // Cameras are named after the first six characters of their site, which gives Depot 1 and A very
  // 1.
  tree.draw(
    sites.map((site) => ({
      key: site,
      name: site,
      look: 'LiveList',
      children: Array.from({ length: 6 }, (_, index) => cameraOf(`${site.slice(0, 6)} ${index + 1}`)),
    })),
  );
  makeDropTarget(panel, {
    accepts: ({ kind }) => kind === 'camera',
    onDrop: (cargo) => cargo.kind === 'camera' && open(cargo.camera.name),
  });
}

export default { title: 'Tree', show } satisfies Exhibit;
