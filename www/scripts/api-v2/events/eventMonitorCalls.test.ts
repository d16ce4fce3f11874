/*
 * Takes event monitor profiles through their life against the demo web service: their links, the
 * check for triggered links, and push notifications. `startProfile` stores a profile with one
 * link, and `fetchProfile` reads it back as a new object, so that comparisons show what the web
 * service has kept. The tests also look at the recorded requests and push clients, to see what was
 * really sent. `resultsOf` is used for what follows the status in a callback, and `answerOf` where
 * the status itself matters.
 */
import { expect, test } from 'vitest';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDepot } from '../../../../test/browser/depot';
import * as KZWEB2 from '..';

const {
  EventMonitorLink,
  EventMonitorLinkSource,
  EventMonitorLinkSourceTypes: sources,
  EventMonitorLinkTarget,
  EventMonitorLinkTargetTypes: targets,
  PushNotificationClientType,
  urls,
} = KZWEB2;

/**
 * The slash and the spaces matter: the name becomes part of a path, where a bare slash would begin
 * another segment.
 */
const NAME = 'Yard / by night';

/** The depot with a profile of one link, as the web service lists it. */
async function startProfile() {
  const site = await startDepot();
  const { service, depot } = site;
  const given = new KZWEB2.EventMonitorProfile(service, NAME);
  const source = new EventMonitorLinkSource('2', '771', sources.VideoMotion);
  // A link needs its profile, so the profile is made first. It must have its link before it is
  // created, since a profile whose first link has neither source nor target is turned down without
  // a request.
  given.events = [
    new EventMonitorLink(service, given, '', source, new EventMonitorLinkTarget('2', '3', targets.Video)),
  ];
  await resultsOf((callback) => service.createEventMonitorProfile(callback, given));
  const fetchProfile = async () => {
    const [profiles] = await resultsOf<[KZWEB2.EventMonitorProfile[]]>((callback) =>
      service.getEventMonitorProfiles(callback, [depot]),
    );
    const profile = profiles.find(({ name }) => name === NAME);
    // The removal at the end of the first test counts on this error.
    if (!profile) throw new Error('The profile is not listed.');
    return profile;
  };
  return { ...site, fetchProfile };
}

test('links are added, changed, triggered and removed in a profile whose name has to be encoded', async () => {
  const { demo, service, fetchProfile } = await startProfile();
  const profile = await fetchProfile();
  const view = new EventMonitorLinkTarget('2', 'Gates', targets.View, '', ['Site', 'Yard & gate']);
  const link = new EventMonitorLink(service, profile, '', null, view, 2, false, 20, 'Look');
  await resultsOf((callback) => profile.addLink(callback, link));
  // `addLink` writes the reply into the link it was given. The source that was null is now an
  // empty one, and the link has the GUID that later calls need.
  expect(link).toMatchObject({ source: new EventMonitorLinkSource(), target: view, priority: 2 });
  const [added] = await demo.requests(`${urls.eventMonitoring}/${encodeURIComponent(NAME)}`);
  // Without a source, the target tells which recorder is meant, so `eventSourceServer` is '2'
  // beside the type '0', and no source id is sent. Each folder has a field of its own, which keeps
  // 'Yard & gate' in one piece.
  expect(added?.form).toEqual(
    Object.entries({
      eventConfirm: 'false',
      eventMessage: 'Look',
      eventTimeout: '20',
      eventPriority: '2',
      eventSourceServer: '2',
      eventSourceType: '0',
      eventTargetValue: 'Gates',
      eventTargetServer: '2',
      eventTargetType: '1',
      eventTargetExtra: '',
    }).concat([
      ['eventTargetFolders[]', 'Site'],
      ['eventTargetFolders[]', 'Yard & gate'],
    ]),
  );

  link.source = new EventMonitorLinkSource('2', '5', sources.SoftTrigger);
  await resultsOf((callback) => link.applyUpdate(callback));
  const changed = await fetchProfile();
  // The link that the profile was created with comes first, so the added one is at index 1.
  expect(changed.events[1]).toMatchObject({ guid: link.guid, source: link.source, target: view });

  await demo.triggerLink(2, link.guid);
  await demo.triggerLink(2, link.guid, 6, '1');
  // The check finds links by their GUID among the events of the profile, so it has to be made on a
  // profile that was fetched after the link was added.
  const [triggered] = await resultsOf<[KZWEB2.EventMonitorLinkEvent[]]>((callback) =>
    changed.checkEventLinks(callback),
  );
  const [, eventLink] = changed.events;
  // Two events of one link stay two entries. The first was triggered without an id and comes with
  // '5', which is also the id of the link's source.
  expect(triggered).toEqual([
    new KZWEB2.EventMonitorLinkEvent(eventLink, '5'),
    new KZWEB2.EventMonitorLinkEvent(eventLink, '6', '1'),
  ]);

  await resultsOf((callback) => changed.removeLink(callback, link));
  changed.description = 'Quiet';
  await resultsOf((callback) => changed.update(callback));
  // The list must have exactly one entry. Its priority of 1 tells that the right link is left, as
  // the removed one had 2.
  expect(await fetchProfile()).toMatchObject({ description: 'Quiet', events: [{ priority: 1 }] });
  await resultsOf((callback) => changed.deleteProfile(callback));
  await expect(fetchProfile()).rejects.toThrow();
});

test('a check names each recorder once, and fails with empty lists', async () => {
  const { demo, service } = await startProfile();
  const profile = new KZWEB2.EventMonitorProfile(service, NAME);
  // The recorders '2' and '12' are the sources, while all three links end on recorder '2'. The
  // source on '99' has no type and so counts as missing.
  const [depot, warehouse] = ['2', '12'].map(
    (s) => new EventMonitorLinkSource(s, '771', sources.VideoMotion),
  );
  const camera = new EventMonitorLinkTarget('2', '3', targets.Video);
  profile.events = [
    new EventMonitorLink(service, profile, 'l1', depot, camera),
    new EventMonitorLink(service, profile, 'l2', warehouse, camera),
    new EventMonitorLink(service, profile, 'l3', new EventMonitorLinkSource('99'), camera),
  ];
  const path = `${urls.eventMonitoring}/${encodeURIComponent(NAME)}`;
  // The text of a failure is expected only with the status 403. A plain refusal has none, nor has
  // a reply that claims success but lacks `triggeredEvents`.
  const failures = [
    { answer: { body: { success: false, errorText: 'Ended' } }, errorText: '' },
    { answer: { body: { success: true } }, errorText: '' },
    { answer: { status: 403, body: { success: false, errorText: 'Ended' } }, errorText: 'Ended' },
  ];
  for (const { answer, errorText } of failures) {
    await demo.answer(path, answer);
    // Both lists are there even after a failure, so a callback can go through them without a
    // check.
    expect(await answerOf((callback) => profile.checkEventLinks(callback, 2))).toEqual([
      new KZWEB2.ResponseStatus(false, errorText),
      [],
      [],
    ]);
  }
  const [check] = await demo.requests(path);
  // The sides of the links give 2, 2, 12, 2 and 2, of which each recorder is kept once, in the
  // order of its first appearance. '99' is left out.
  expect(check?.query).toEqual([
    ['s', '2'],
    ['s', '12'],
    ['duration', '2'],
  ]);
});

test('a device is notified of links and rules under one id, until it ends', async () => {
  const { demo, service, depot, fetchProfile } = await startProfile();
  const profile = await fetchProfile();
  const [link] = profile.events;
  const [[rule]] = await resultsOf<[KZWEB2.AnalyticRule[]]>((callback) => depot.getAnalyticRules(callback));
  if (!link || !rule) throw new Error('The depot lacks a link or a rule.');
  const { pushNotification } = service;
  const [id] = await resultsOf<[string]>((callback) =>
    pushNotification.registerClient(callback, PushNotificationClientType.FCM, 'first'),
  );
  await resultsOf((callback) => profile.pushNotificationSubscribe(callback, id, link));
  await resultsOf((callback) => rule.pushNotificationSubscribe(callback, id));
  // Only the token changes. The id stays, and so do the subscriptions made under it before.
  const renewed = await resultsOf((callback) => pushNotification.updateClientToken(callback, id, 'second'));
  expect(renewed).toEqual([id]);
  const rules = [{ recorder: 2, id: rule.id }];
  expect(await demo.pushClients()).toEqual([{ id, type: 3, token: 'second', links: [link.guid], rules }]);

  await resultsOf((callback) => profile.pushNotificationUnsubscribe(callback, id, link));
  await resultsOf((callback) => rule.pushNotificationUnsubscribe(callback, id));
  // Without any subscription the client is still registered; it takes `unregisterClient` to remove
  // it.
  expect(await demo.pushClients()).toMatchObject([{ links: [], rules: [] }]);
  await resultsOf((callback) => pushNotification.unregisterClient(callback, id));
  expect(await demo.pushClients()).toEqual([]);
});
