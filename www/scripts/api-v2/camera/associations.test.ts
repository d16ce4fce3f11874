/*
 * Checks for which camera associations are asked, and how a reply becomes an Association. Both
 * tests run against the web service that startDepot provides. The first relies on the associations
 * it has in store, while the second lays down a reply of its own before it asks.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const { urls, associationType } = KZWEB2;

test('a child stream, and a view made from it, have the associations of their primary stream', async () => {
  const { fetchCamera } = await startDepot();
  const child = await fetchCamera('loadingDockSmall');
  // The clone has an id of its own, so the associations can be found only by way of its source
  // camera.
  const view = Object.assign(child.cloneCamera(), { id: 9001 });
  const answers = await Promise.all(
    [child, view, await fetchCamera('aisle')].map((camera) =>
      answerOf((callback) => camera.getAssociations(callback)),
    ),
  );
  const { softTrigger, securityIntegrations } = associationType;
  const items = [{ type: softTrigger }, { type: securityIntegrations }, { type: securityIntegrations }];
  // Each result names the camera that was asked, not the primary stream. Having no associations is
  // a success with null, not a failure.
  expect(answers).toMatchObject([
    [{ success: true }, { camera: { id: child.id }, items }],
    [{ success: true }, { camera: { id: 9001 }, items }],
    [{ success: true }, null],
  ]);
});

test('an association is read with its look; what it leaves out has a default', async () => {
  const { demo, depot, fetchCamera } = await startDepot();
  const camera = await fetchCamera('aisle');
  const font = { fontName: 'Mono', fontSize: 12, fontStyle: 1, fontColor: 255, fontFamily: 5, fontWeight: 0 };
  const look = { label: 1, overlayStyle: 0, position: 4, backgroundColor: 128, opacity: 0, ...font };
  // The first item is complete, and the second has nothing but its id, so that each other member
  // must come from a default.
  const items = [{ id: 5, type: 11, position: 1, statusOnly: true, extra: 4 }, { id: 6 }];
  await demo.answer(urls.associationsCamera, {
    body: { success: true, association: { guid: 'a1', items, ...look } },
  });
  const [, association] = await answerOf((callback) => camera.getAssociations(callback));
  // The font members lie flat in the reply and are gathered in fontInfo. Two names change on the
  // way: overlayStyle becomes style, and backgroundColor becomes bgColor.
  expect(association).toEqual({
    server: depot,
    camera,
    guid: 'a1',
    items: [items[0], { id: 6, type: associationType.none, position: 0, statusOnly: false, extra: null }],
    label: 1,
    style: 0,
    position: 4,
    bgColor: 128,
    opacity: 0,
    fontInfo: new KZWEB2.FontInfo('Mono', 12, 1, 255, 5, 0),
  });
});
