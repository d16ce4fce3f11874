import { publish, subscribe } from '../core/bus';
import { type ContainerConfig, elementOf } from '../core/elements';
import { layouts } from '../core/layouts';

/** From this ratio of width to height on, a window counts as wide. */
const WIDE = 16 / 9;

/** Offers the panel layouts in the tool bar; those for wide screens only where the window is one. */
export class LayoutButtons {
  constructor({ container = 'SpecButtons' }: ContainerConfig = {}) {
    const place = elementOf(container);
    const buttons = [...place.querySelectorAll<HTMLElement>('.ToolbarButton')];
    place.addEventListener('click', ({ target, detail }) => {
      const button = (target as Element).closest('.ToolbarButton');
      const layout = button && layouts.find(({ length }) => length === countIn(button));
      // A double click wants one layout, and the next cameras only come with a click of their own.
      if (layout && detail !== 2) publish('changePanelLayout', layout);
    });
    subscribe('panelLayoutChanged', (layout) => {
      for (const button of buttons)
        button.ariaPressed = `${layouts.includes(layout) && countIn(button) === layout.length}`;
    });
    subscribe('windowResized', showWideOnes);
    showWideOnes(window.innerWidth, window.innerHeight);
  }
}

/** The number of panels stands in the button's id, behind six characters. */
const countIn = ({ id }: Element) => Number.parseInt(id.slice(6), 10);

function showWideOnes(width: number, height: number): void {
  for (const button of document.querySelectorAll('.ws_layout')) {
    button.classList.toggle('hide', width / height < WIDE);
  }
}
