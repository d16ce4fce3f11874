/*
 * Shows a scrolling list of cameras beside two panels, and wires up what can be dragged and where
 * it can be dropped. The markup is rendered first, because the list and the panels are then looked
 * up in it. Each drag source answers a press with an element and its cargo, or with `undefined` to
 * leave the press alone; a panel turns the cargo it receives into its text.
 */
import { html, render } from 'lit-html';
import type * as KZWEB2 from '../../../api-v2';
import { makeDropTarget } from '../../kit/drag/dropTargets';
import { makeDragSource } from '../../kit/drag/makeDragSource';
import type { Exhibit } from '../Exhibit';

const cameras = Array.from({ length: 40 }, (_, index) => ({ id: index, name: `Camera ${index + 1}` }));

/** A list from which cameras go into panels; panels that hold one can be dragged onto each other. */
function show(place: HTMLElement): void {
  render(
    html`
      <p class="note">Every fifth camera is disabled: there the whole list is dragged. A finger still scrolls the list.</p>
      <p class="note">Camera 1 leaves the list two seconds after its drag has begun, and that ends the drag.</p>
      <div style="display: grid; grid-template: 400px / 200px 300px 300px; gap: 16px; margin-top: 16px">
        <ul tabindex="0" style="overflow: auto; border: 1px solid var(--line)">
          ${cameras.map(
            ({ name }, index) =>
              html`<li class="line" style="height: var(--row); padding: 0 8px" data-index=${index}>${name}</li>`,
          )}
        </ul>
        ${['First panel', 'Second panel'].map(
          (name) =>
            html`<output style="position: relative; padding: 8px; background: #000; color: #fff">${name}</output>`,
        )}
      </div>
    `,
    place,
  );
  const list = place.querySelector('ul') as HTMLElement;

  makeDragSource(
    list,
    (pressed) => {
      const element = pressed.closest<HTMLElement>('li');
      const camera = cameras[Number(element?.dataset.index)] as unknown as KZWEB2.Camera | undefined;
      // Indexes 4, 9, 14 and so on are refused, which are Camera 5, 10, 15. A press beside the
      // items finds no `li`, so the index is `NaN` and there is no camera either.
      if (!element || !camera || Number(element.dataset.index) % 5 === 4) return undefined;
      // Compared when the drag starts: once Camera 1 is gone, Camera 2 is the first. `data-index`
      // stays right, as it doesn't count the items that are left.
      const onStart = () => element === list.firstElementChild && setTimeout(() => element.remove(), 2000);
      return { element, cargo: { kind: 'camera', camera }, onStart };
    },
    { isInList: true },
  );
  // Stands around the list, and takes the presses for which the source above has no camera.
  makeDragSource(
    list.parentElement as HTMLElement,
    (pressed) =>
      list.contains(pressed)
        ? { element: list, cargo: { kind: 'group', group: { name: 'All cameras' } as KZWEB2.Group } }
        : undefined,
    { isInList: true },
  );

  for (const [index, panel] of place.querySelectorAll('output').entries()) {
    makeDragSource(panel, () => ({
      element: panel,
      cargo: { kind: 'panel', from: index, item: undefined },
      createImage: () => Object.assign(document.createElement('b'), { textContent: panel.value }),
    }));
    makeDropTarget(panel, {
      // Only panels put `from` into their cargo, so a panel refuses itself but takes cameras, the
      // group and the other panel.
      accepts: (cargo) => !('from' in cargo && cargo.from === index),
      onDrop: (cargo) => {
        if (cargo.kind === 'camera') panel.value = cargo.camera.name;
        if (cargo.kind === 'group') panel.value = cargo.group.name;
        if (cargo.kind === 'panel') panel.value = `What was in panel ${Number(cargo.from) + 1}`;
      },
    });
  }
}

export default { title: 'Drag and drop', show } satisfies Exhibit;
