import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

test('audio devices are read, also beside damaged ones', async () => {
  const { demo, gate } = await startRecorders();
  const device = { id: '3', name: 'Lobby', enabled: true, input: true, output: false, format: 0 };
  const audio = [null, { ...device, frequency: 8000, isSearchOnly: true }, 5];
  await demo.answer(urls.audio, { body: { success: true, audio } });
  const [, devices] = await answerOf((callback) => gate.getAudioDevices(callback));
  expect(devices).toEqual([new KZWEB2.AudioDevice(gate, '3', 'Lobby', true, true, false, 0, 8000, true)]);
});

test('security devices are read, as a script from a web service on another site', async () => {
  const { demo, service, gate } = await startRecorders();
  service.ignoreXss = false;
  const device = { id: 1, name: 'Panel', host: '10.0.0.60', port: 5000, type: 'Acme', enabled: true };
  const devices = [{ ...device, connectionStatus: 5, firmware: '2.1', serial: 'P-1', user: 'kim', auth: 0 }];
  await demo.answer(urls.securityIntegrationDevices, { body: { success: true, devices } });
  await answerOf((callback) => service.version(callback)); // from now on ordinary requests would do

  const [, found] = await answerOf((callback) => gate.getSecurityIntegrationsDevices(callback));

  const expected = [gate, 1, 'Panel', '10.0.0.60', 5000, 'Acme', true, 5, '2.1', 'P-1', 'kim', 0] as const;
  expect(found).toEqual([new KZWEB2.SecurityIntegrationsDevice(...expected)]);
  const [request] = await demo.requests(urls.securityIntegrationDevices);
  expect(request?.query.map(([name]) => name)).toEqual(['s', 'callback']);
});

test('serial devices on ports come before those on the network', async () => {
  const { demo, gate } = await startRecorders();
  const till = { id: 1, name: 'Till', port: 'COM1', baudRate: 9600, lineEnding: ';', use: 1, profile: 4 };
  const ip = [{ id: 2, name: 'Gate', address: '10.0.0.61', type: 1, ipPort: 4001, timeout: 2 }];
  await demo.answer(urls.serialDevices, { body: { success: true, ip, uart: [till] } });
  const [, devices] = await answerOf((callback) => gate.getSerialDevices(callback));
  expect(devices).toMatchObject([
    { name: 'Till', type: 1, connectionInfo: { baudRate: 9600 }, lineInfo: { lineEnding: ';' }, profile: 4 },
    { name: 'Gate', type: 2, connectionInfo: { type: 1, ipPort: 4001 }, lineInfo: { timeout: 2 } },
  ]);
});

test('serial support and serial profiles are read', async () => {
  const { demo, gate } = await startRecorders();
  const serial = { supports: { sotMarkers: true, rules: true }, uart: 2, ip: 4, uses: [0, 1], ipTypes: [0] };
  await demo.answer(urls.serverSerialInfo, { body: { success: true, serial } });
  const [, support] = await answerOf((callback) => gate.getSerialInfo(callback));
  const functionality = new KZWEB2.ServerSerialFunctionality(false, true, false, false, true);
  expect(support).toEqual(new KZWEB2.ServerSerialSupport(gate, functionality, 2, 4, [0, 1], [0]));

  const display = { fontName: 'Mono', fontSize: 12, underline: true };
  const markers = { type: 0, start: 'BEGIN', end: 'END' };
  const profile = { id: 1, name: 'Till', retention: 60, display, markers, caseSensitivity: { masks: true } };
  await demo.answer(urls.serialProfiles, { body: { success: true, profiles: [profile] } });
  const [, profiles] = await answerOf((callback) => gate.getSerialProfiles(callback));
  expect(profiles).toMatchObject([
    { id: 1, retention: 60, fontInfo: { font: 'Mono', size: 12 }, markers, caseSensitivity: { masks: true } },
  ]);
});

test('events are read, all or those of some types', async () => {
  const { demo, gate } = await startRecorders();
  const event = { event: 1, time: '2024-03-05T07:08:09Z', device: 771 };
  const events = [event, { ...event, extra: { item: 3, type: 1 } }];
  await demo.answer(urls.events, { body: { success: true, events } });

  const [, found] = await answerOf((callback) => gate.getEvents(callback));
  await answerOf((callback) => gate.getEvents(callback, [1, 24]));

  const time = new Date(event.time);
  expect(found).toEqual([
    new KZWEB2.Event(gate, 1, time, 771),
    new KZWEB2.Event(gate, 1, time, 771, new KZWEB2.EventExtraInfo(gate, 3, 1)),
  ]);
  const [all, some] = await demo.requests(urls.events);
  expect(all?.query).toEqual([['s', '0x1f']]);
  expect(some?.query.slice(1)).toEqual([
    ['filter', '1'],
    ['filter', '24'],
  ]);
});

test('analytic rules are read, also where parts of them are missing', async () => {
  const { demo, gate } = await startRecorders();
  const osdInfo = { bgColor: '#000000', bgOpacity: 0.5, borderColor: '#FF8000', borderOpacity: 1 };
  const full = { ruleId: 4, deviceId: 9, name: 'Loitering', sourceType: 1, sourceId: { id: 771 }, osdInfo };
  const metadataTemplates = [{ key: 'region', valueType: 3 }];
  const rules = [
    { ...full, metadataEnabled: true, metadataTemplates },
    { ruleId: 5, sourceType: 2 },
  ];
  await demo.answer(urls.analyticRules, { body: { success: true, rules } });

  const [, found] = await answerOf((callback) => gate.getAnalyticRules(callback));

  expect(found).toEqual([
    new KZWEB2.AnalyticRule(
      gate,
      4,
      9,
      new KZWEB2.AssociatedCameraSource(771),
      'Loitering',
      new KZWEB2.AnalyticRuleOSDConfig([0, 0, 0, 0.5], [255, 128, 0, 1]),
      true,
      [new KZWEB2.EventMetadataTemplate('region', 3)],
    ),
    new KZWEB2.AnalyticRule(gate, 5, 0, null, '', new KZWEB2.AnalyticRuleOSDConfig()),
  ]);
});
