/*
 * Checks how event monitor profiles are fetched, and how one is created from its first link. The
 * tests call the service against recorders from `startRecorders`, with `answerOf` turning the
 * callback's arguments into a list to await. Where a request is expected, its reply is set up
 * before the call. The creating tests then look at the recorded requests too, since the form
 * fields can't be seen in the answer.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../../test/browser/answerOf';
import { startRecorders } from '../../../../test/browser/recorders';
import * as KZWEB2 from '..';

const { urls } = KZWEB2;

const source = { server: '0x1f', id: '771', type: 1, extra: '', any: false };
const target = { server: '0x1f', value: 'Entrance', type: 1, extra: '', folders: ['Site'] };
const reply = { name: 'Night', type: 1, description: 'Quiet', showEventsList: true, showNewestEvent: true };
const link = { guid: '6f1c', priority: 5, confirm: true, timeout: 30, message: 'Door' };

test('a link always has a source and a target, which may be of no type', async () => {
  const { demo, service, gate } = await startRecorders();
  const links = [
    { ...link, source, target: null },
    { ...link, source: null, target },
  ];
  const body = { success: true, profiles: [{ ...reply, events: links }] };
  await demo.answer(urls.eventMonitoring, { body });

  const [, profiles] = await answerOf((callback) => service.getEventMonitorProfiles(callback, gate));

  // Built without arguments, these stand for the side that the web service sent as null, so
  // callers can read `link.target` without a null check.
  const toNothing = new KZWEB2.EventMonitorLinkTarget();
  const fromNothing = new KZWEB2.EventMonitorLinkSource();
  const events = [
    { ...link, source: new KZWEB2.EventMonitorLinkSource('0x1f', '771', 1), target: toNothing },
    { source: fromNothing, target: new KZWEB2.EventMonitorLinkTarget('0x1f', 'Entrance', 1, '', ['Site']) },
  ];
  expect(profiles).toMatchObject([{ service, name: 'Night', type: 1, showNewest: true, events }]);
});

/**
 * The two sides are on different servers, so the expected fields below show from which side a
 * missing one borrowed its server.
 */
const camera = new KZWEB2.EventMonitorLinkSource('0x1f', '771', 1, '4');
const view = new KZWEB2.EventMonitorLinkTarget('0xc', 'Entrance', 1, '', ['Site', 'Yard & gate']);

// A link with one side still sends a server and type 0 for the other. With the camera alone,
// `eventTargetServer` is the camera's own 0x1f. An empty source counts the same as null, so a
// fetched link can be sent again.
test.each([
  {
    sides: 'a source and a target',
    source: camera,
    target: view,
    sent: {
      eventSourceServer: ['0x1f'],
      eventSourceExtra: ['4'],
      eventTargetServer: ['0xc'],
      eventTargetExtra: [],
      'eventTargetFolders[]': ['Site', 'Yard & gate'],
    },
  },
  {
    sides: 'a source only',
    source: camera,
    target: null,
    sent: { eventTargetServer: ['0x1f'], eventTargetType: ['0'], eventTargetValue: [] },
  },
  {
    sides: 'a target only',
    source: null,
    target: view,
    sent: { eventSourceServer: ['0xc'], eventSourceType: ['0'], eventSourceId: [], eventSourceExtra: [] },
  },
  {
    sides: 'a target, and the empty source of a link that was fetched',
    source: new KZWEB2.EventMonitorLinkSource(),
    target: view,
    sent: { eventSourceServer: ['0xc'], eventSourceType: ['0'] },
  },
])('a profile is created with its first link, which has $sides', async ({ source, target, sent }) => {
  const { demo, service } = await startRecorders();
  const profile = new KZWEB2.EventMonitorProfile(service, 'Night');
  // The link gets no guid here. It comes with the reply.
  profile.events = [new KZWEB2.EventMonitorLink(service, profile, '', source, target)];
  const body = { success: true, profile: { ...reply, events: [{ ...link, source: null, target: null }] } };
  await demo.answer(urls.eventMonitoring, { body });

  const [status, created] = await answerOf((callback) =>
    service.createEventMonitorProfile(callback, profile),
  );

  expect(status).toEqual(new KZWEB2.ResponseStatus(true));
  // `toBe` asks for the same object: creating updates the caller's profile rather than handing
  // back a new one.
  expect(created).toBe(profile);
  // The reply's link has taken the place of the one made above, and it points back to this
  // profile.
  expect(profile).toMatchObject({ description: 'Quiet', events: [{ guid: '6f1c', profile }] });
  const [request] = await demo.requests(urls.eventMonitoring);
  const form = new URLSearchParams(request?.form);
  // `getAll` gives an empty list for a name that isn't in the form, so `[]` in `sent` means that
  // the field must be left out, not sent empty.
  expect(Object.fromEntries(Object.keys(sent).map((name) => [name, form.getAll(name)]))).toEqual(sent);
  // The reply says true, so this also shows that the form was filled from the profile as it was
  // before the reply.
  expect(form.get('showEventsList')).toBe('false');
});

// A link without a source and a target counts as no link at all.
test.each([
  { described: 'without a link', events: [] },
  { described: 'whose link has no side', events: [new KZWEB2.EventMonitorLink()] },
])('a profile $described is not sent', async ({ events }) => {
  const { demo, service } = await startRecorders();
  const profile = new KZWEB2.EventMonitorProfile(service, 'Night', 1, '', false, false, events);
  const [status] = await answerOf((callback) => service.createEventMonitorProfile(callback, profile));
  expect(status).toEqual(new KZWEB2.ResponseStatus(false, 'No event link specified for profile.'));
  // The refusal comes from the client itself, before anything goes out.
  expect(await demo.requests(urls.eventMonitoring)).toEqual([]);
});
