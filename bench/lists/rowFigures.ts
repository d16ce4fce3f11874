/*
 * Checks that the rows held and the thumbnails requested depend on the screen and not on the
 * length of the list. Rows are counted inside the page, thumbnails by watching its requests during
 * a scroll. The camera list is left at its top again, ready for whoever scrolls it next.
 */
import type { Figure } from '../Figure';
import { PHONE } from '../start/Installation';
import { ROWS, SPEED, type Visit } from './Visit';

/** Screens a second. */
const FLING = 80;

type Rows = { onScreen: number; held: number };

/** What the list of cameras holds and asks for: the screen is the bound, not the site. */
export async function measureRows(visit: Visit): Promise<Figure[]> {
  const { page } = visit;
  const opening = await visit.countThumbnails(() => visit.open('Cameras'));
  const rows = await page.locator(ROWS).count();
  await takeRows(visit);
  // Brings the rows below into view and waits for their thumbnails, so that those counted on the
  // way back are repeated requests.
  await visit.countThumbnails(() => visit.scroll(3, SPEED));
  const goingBack = await visit.countThumbnails(() => visit.scroll(-3, SPEED));

  // The parent of a row is as high as the whole list, so dividing by the height of the phone gives
  // the distance to the end in screens.
  const height = await page.evaluate<number>(`document.querySelector('${ROWS}').parentElement.offsetHeight`);
  const screens = height / PHONE.height;
  const fling = await visit.countThumbnails(() => visit.scroll(screens, FLING));
  const flung = await takeRows(visit);
  await visit.scroll(-screens, FLING);

  // Thumbnails of the fling are counted in screens: 24 of them with 10 rows on screen make 2.4,
  // within the limit of 3.
  return [
    rowFigure('a list of 5,000 cameras', flung),
    {
      name: 'thumbnails asked for when the list opens, beyond its rows',
      value: opening - rows,
      limit: 0,
      unit: '',
      beside: `${opening} for ${rows} rows`,
    },
    {
      name: 'thumbnails asked for by a fling to the end, in screens',
      value: fling / flung.onScreen,
      limit: 3,
      unit: '',
      beside: `${fling} thumbnails`,
    },
    { name: 'thumbnails asked for on the way back to seen rows', value: goingBack, limit: 0, unit: '' },
  ];
}

/** Of a list in which one open row has 1,000 others below it. */
export async function measureGroup(visit: Visit): Promise<Figure> {
  await visit.page.evaluate('showGroup()');
  await takeRows(visit);
  await visit.scroll(10, SPEED);
  return rowFigure('a group of 1,000 cameras', await takeRows(visit));
}

const takeRows = ({ page }: Visit) => page.evaluate<Rows>('takeRows()');

/**
 * With 20 rows held and 10 on screen the value is 10, within the limit of 12.
 */
const rowFigure = (list: string, { onScreen, held }: Rows): Figure => ({
  name: `rows in the document beyond those on screen: ${list}`,
  value: held - onScreen,
  limit: 12,
  unit: '',
  beside: `${onScreen} on screen`,
});
