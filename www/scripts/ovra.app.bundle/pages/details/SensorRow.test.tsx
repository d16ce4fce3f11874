/*
 * Measures in a real browser where the action button of a sensor row ends up, and whether the
 * words of the name and the state stay in one piece. Each case fixes the viewport and the text
 * size before it renders a single row, then compares the rectangles of the button and the state.
 * findBrokenWords looks at the text itself, word by word, through DOM ranges.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { enlargeText } from '../../../../../test/browser/enlargeText';
import { render } from '../../../../../test/browser/render';
import * as KZWEB2 from '../../../api-v2';
import { TextButton } from '../../common/buttons/TextButton';
import { DoorState } from '../../common/integrations/StateText';
import { SensorRow } from './SensorRow';

const server = new KZWEB2.Server(new KZWEB2.Service('http://gate.test'), 'Gate', '1', false);
const device = new KZWEB2.SecurityIntegrationsDevice(server, 1);
const { reader } = KZWEB2.securityIntegrationsSensorType;

const SHORT = 'Lock';
const LONG = 'Ne pas surveiller la zone';

test.each([
  { action: SHORT, place: 'beside', width: 360, textSize: 1 },
  { action: LONG, place: 'below', width: 360, textSize: 1 },
  { action: LONG, place: 'beside', width: 768, textSize: 1 },
  { action: SHORT, place: 'below', width: 320, textSize: 2 },
])(
  'at $width px and text size $textSize, "$action" stands $place a name and a state whose words stay whole',
  async ({ action, place, width, textSize }) => {
    await page.viewport(width, 640);
    enlargeText(textSize);
    const sensor = new KZWEB2.SecurityIntegrationsDeviceSensor(device, 1, 'Reception Motion', reader);
    sensor.status = [KZWEB2.securityIntegrationsSensorState.activated];
    const { container } = render(
      <SensorRow
        sensor={sensor}
        state={<DoorState item={sensor} />}
        actions={<TextButton>{action}</TextButton>}
      />,
    );
    const name = page.getByText('Reception Motion').element();
    const state = page.getByText(/^Status:/).element();
    const button = page.getByRole('button', { name: action }).element().getBoundingClientRect();
    // Below means fully clear of the state: a button that only hangs lower while it still overlaps
    // the state in height counts as beside.
    const isBelow = button.top >= state.getBoundingClientRect().bottom;
    expect(isBelow ? 'below' : 'beside').toBe(place);
    expect(button.right).toBeLessThanOrEqual(container.clientWidth);
    expect([name, state].flatMap(findBrokenWords)).toEqual([]);
  },
);

/** The words that go over two lines, or beyond the edge of their element. */
function findBrokenWords(element: Element): string[] {
  // Rounded up so that fractions of a pixel don't count as overflow: with an edge at 200.4, a word
  // may end at 201.
  const edge = Math.ceil(element.getBoundingClientRect().right);
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const broken: string[] = [];
  while (texts.nextNode()) {
    const text = texts.currentNode;
    for (const { 0: word, index } of (text.textContent ?? '').matchAll(/\S+/g)) {
      const range = document.createRange();
      range.setStart(text, index);
      range.setEnd(text, index + word.length);
      const [first, ...others] = range.getClientRects();
      // A range has one rectangle for each line it touches, so a second one means the word was
      // split. None at all means the word isn't laid out, which counts as broken too.
      if (!first || others.length > 0 || first.right > edge) broken.push(word);
    }
  }
  return broken;
}
