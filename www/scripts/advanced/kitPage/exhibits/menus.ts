/*
 * Shows menus opened in three ways: on a panel, on a panel that the mouse can leave, and below a
 * button. `entry` makes entries that report to two outputs what is pointed at and what was chosen
 * last, and `build` puts them together into a menu with nested ones. The panels are rendered
 * before `offer` looks for them, whereas `tell` looks for its output at each report.
 */
import { handOf } from '@brinmoor/presses';
import { html, render } from 'lit-html';
import { glyph } from '../../kit/glyph';
import { onClickBesideMenu } from '../../kit/menu/clicksBeside';
import type { MenuEntries, MenuEntry } from '../../kit/menu/entries';
import { offerMenu } from '../../kit/menu/offerMenu';
import { showMenu } from '../../kit/menu/showMenu';
import type { Exhibit } from '../Exhibit';

const exhibit: Exhibit = {
  title: 'Menus',
  show(place) {
    let isOn = false;
    const tell = (name: 'pointed' | 'last', text: string) => {
      const output = place.querySelector(`output.${name}`);
      if (output) output.textContent = text;
    };
    // `others` is spread last, so an entry with its own `onChoose` no longer reports that it was
    // chosen.
    const entry = (text: string, others: Partial<MenuEntry> = {}): MenuEntry => ({
      text,
      onChoose: () => tell('last', `Chosen: ${text}`),
      // Leaving an entry empties the output, so no name stays there when nothing is pointed at.
      onPoint: (isPointed) => tell('pointed', isPointed ? text : ''),
      ...others,
    });
    const spans = [5, 15, 30, 60].map((minutes) => entry(`Last ${minutes} minutes`));
    const systems = [
      'Harbour Depot',
      'Old Mill',
      'A system whose name is much longer than any menu can be wide',
    ];
    // A function rather than a list, since `checked` is taken from `isOn` at the time of the call:
    // a choice of "Digital PTZ" shows in entries that are built after it.
    const build = (): MenuEntries => [
      entry('Disconnect Camera: Container Yard'),
      entry('Disconnect Audio', { disabled: true }),
      'separator',
      entry('Quick Replay', {
        entries: [
          entry('Video', { entries: spans }),
          entry('Layout', { entries: systems.map((name) => entry(name, { entries: spans })) }),
        ],
      }),
      entry('Digital PTZ', {
        checked: isOn,
        onChoose: () => {
          isOn = !isOn;
        },
      }),
      entry('Presets', { entries: Array.from({ length: 80 }, (_, index) => entry(`${index + 1} Gate`)) }),
    ];
    // A click for which `handOf` finds no hand counts as one by keyboard.
    const showBelow = (click: MouseEvent) =>
      showMenu([entry('Go to Tessaly Manager'), entry('Logout')], click.currentTarget as HTMLElement, {
        isByKeyboard: !handOf(click),
      });

    render(
      html`
        <div class="cases">
          <span>Secondary button, held finger or menu key</span>
          <button class="fill asked" style="width: 300px; height: 150px">Panel</button>
          <span>The same, and it closes when the mouse leaves it</span>
          <button class="fill leaving" style="width: 300px; height: 150px">Panel</button>
          <span>Below an element</span>
          <button class="text" title="Authentication options" @click=${showBelow}>${glyph('user')}</button>
          <span>Under the pointer or focus</span><output class="pointed"></output>
          <span>What was reported last</span><output class="last"></output>
        </div>
      `,
      place,
    );
    const offer = (selector: string, hidesOnLeave: boolean) => {
      const panel = place.querySelector<HTMLElement>(selector);
      if (panel) offerMenu(panel, build, { hidesOnLeave, onHidden: () => tell('last', 'Closed') });
    };
    offer('.asked', false);
    offer('.leaving', true);
    // Reports to the same output as `onHidden`. The timeout moves this text to a later task, so
    // that a "Closed" from the task of the click doesn't replace it.
    onClickBesideMenu(({ clientX, clientY }) =>
      setTimeout(() => tell('last', `Clicked beside it, at ${clientX}, ${clientY}`)),
    );
  },
};
export default exhibit;
