import { expect, test } from 'vitest';
import { resultsOf } from '../../../../test/browser/answerOf';
import { recordedMinutes, startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

async function startWeighbridge() {
  const { depot, ...started } = await startDepot({ anyOrigin: true });
  const [[weighbridge]] = await resultsOf<[KZWEB2.SerialDevice[]]>((callback) =>
    depot.getSerialDevices(callback),
  );
  if (!weighbridge) throw new Error('The depot has no weighbridge.');
  return { ...started, depot, weighbridge };
}

test('live text comes once to each reader, whom the web service names unless the caller does', async () => {
  const { weighbridge, sentTo } = await startWeighbridge();
  const read = (stream?: number) =>
    resultsOf<[string[]]>((callback) => weighbridge.getData(callback, stream));
  const [first] = await read();
  expect(first).toContainEqual(expect.stringMatching(/^TICKET/));
  const [again] = await read();
  expect(again).not.toContain(first.find((line) => line.startsWith('TICKET')));
  await read(12);
  await read();
  expect(await sentTo(KZWEB2.urls.serialData)).toEqual([
    'GET s=2&serial=1',
    'GET s=2&serial=1&stream=1',
    'GET s=2&serial=1&stream=12',
    'GET s=2&serial=1&stream=12',
  ]);
});

test('recorded text comes with its times, until it is complete', async () => {
  const { weighbridge } = await startWeighbridge();
  const [start, end] = recordedMinutes(2);
  const [search] = await resultsOf<[KZWEB2.Search]>((callback) =>
    KZWEB2.getSearch(callback, [weighbridge], start, end),
  );
  const read = () =>
    resultsOf<[KZWEB2.SerialStoredData[], boolean]>((callback) =>
      weighbridge.getStoredData(callback, search.searchId),
    );
  const [[early, isComplete], [late, isCompleteNow]] = [await read(), await read()];
  expect([isComplete, isCompleteNow]).toEqual([false, true]);
  expect([early.length, late.length]).toEqual([4, 4]);
  expect(early[0]).toMatchObject({ data: expect.stringMatching(/^BEGIN\r\nTICKET/), start });
});

test('a profile tells its keywords, masks, replacements and rules', async () => {
  const { depot } = await startWeighbridge();
  const [[profile]] = await resultsOf<[KZWEB2.SerialProfile[]]>((callback) =>
    depot.getSerialProfiles(callback),
  );
  if (!profile) throw new Error('The depot has no profile.');
  const { After } = KZWEB2.SerialProfileRuleFieldPositions;
  const { Greater } = KZWEB2.SerialProfileRuleOperatorTypes;
  expect(await resultsOf((callback) => profile.getKeywords(callback))).toEqual([
    [new KZWEB2.SerialProfileKeyword(profile, 1, 'TICKET', true)],
  ]);
  expect(await resultsOf((callback) => profile.getLineMasks(callback))).toEqual([
    [new KZWEB2.SerialProfileLineMask(profile, 'DRIVER CARD', true, true)],
  ]);
  expect(await resultsOf((callback) => profile.getReplacements(callback))).toEqual([
    [new KZWEB2.SerialProfileReplacement(profile, 'GROSS', 'WEIGHT', true, true)],
  ]);
  const pattern = new KZWEB2.SerialProfileRulePattern(1, After, 'WEIGHT', Greater, '35');
  expect(await resultsOf((callback) => profile.getRules(callback))).toEqual([
    [new KZWEB2.SerialProfileRule(profile, 1, 'Too Heavy', [pattern])],
  ]);
});
