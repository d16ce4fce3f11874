/*
 * Creates things through the routes of a running service and reads them back the way a client
 * would: bookmarks, cases, event-monitor profiles, users and soft triggers. Each test starts its
 * own service with just the recorders it needs, so nothing created in one is seen in another.
 * Replies are matched in part, but a list that is written out must have exactly the entries given.
 */
import { expect, test } from 'vitest';
import { startService } from '../testing/startService';

test('a bookmark is kept with its items on both recorders', async () => {
  const { get, post, logIn } = await startService({ recorders: ['northGate', 'warehouse'] });
  // The umlaut, the space and the ampersand in this password only arrive if the form is encoded
  // and decoded properly.
  const s = await logIn(1, 'operator', 'pä ss&1');
  const range = { start: '2024-03-05T07:08:09Z', end: '2024-03-05T07:09:09Z' };
  const created = await post('bookmark', { s, name: 'Größe & Co', ...range, itemId: 771, itemType: 0 });
  const { guid } = (created.body as { bookmark: { guid: string } }).bookmark;
  await post('bookmarkItems', { s, guid, id: 3, type: 1, sessionId: 12 });
  // Both sessions are asked, so that either item can name its server. Item 771 was sent without a
  // recorder and is told under the session that created the bookmark.
  expect((await get('bookmark', { s: [s, '12'] })).body).toMatchObject({
    bookmarks: expect.arrayContaining([
      expect.objectContaining({
        guid,
        name: 'Größe & Co',
        ...range,
        items: [
          { server: s, id: '771', type: 0 },
          { server: '12', id: '3', type: 1 },
        ],
      }),
    ]),
  });
});

test('a case on two recorders is one case', async () => {
  const { get, post } = await startService({ recorders: ['depot', 'warehouse'] });
  await post('bookmarkCases', { s: ['2', '12'], name: 'Theft', description: 'Both sites' });
  const { cases } = (await get('bookmarkCases', { s: ['2', '12'] })).body as { cases: { name: string }[] };
  // The list must have exactly one entry, so a case told once for each recorder would fail here.
  expect(cases.filter(({ name }) => name === 'Theft')).toMatchObject([
    { servers: ['2', '12'], bookmarks: 0 },
  ]);
});

test('an event-monitor profile is kept with its first link; an absent side is null', async () => {
  const { get, post } = await startService({ recorders: ['warehouse'] });
  const profile = {
    name: 'Rain',
    description: '',
    type: 1,
    showEventsList: 'true',
    showNewestEvent: 'false',
  };
  const link = { eventPriority: 4, eventConfirm: 'true', eventTimeout: 20, eventMessage: 'Wet' };
  // Type 0 means that there is no source, though a server is named. The server is still needed, as
  // the profile is stored on its recorder.
  const source = { eventSourceServer: 12, eventSourceType: 0 };
  const target = {
    eventTargetServer: 12,
    eventTargetType: 1,
    eventTargetValue: 'Entrance',
    'eventTargetFolders[]': ['Site', 'Doors'],
  };
  // The recorder follows from the source's server, so no session is sent with the profile.
  await post('eventMonitoring', { ...profile, ...link, ...source, ...target });
  expect((await get('eventMonitoring', { s: 12 })).body).toMatchObject({
    profiles: [
      { name: 'Night' },
      {
        name: 'Rain',
        showEventsList: true,
        events: [
          {
            priority: 4,
            confirm: true,
            timeout: 20,
            source: null,
            target: { server: '12', value: 'Entrance', type: 1, folders: ['Site', 'Doors'] },
          },
        ],
      },
    ],
  });
});

test('a new user can log in, and sees what the group may see', async () => {
  const { get, post, logIn } = await startService({ recorders: ['northGate'] });
  const s = await logIn(1, 'admin', 'gate');
  const group = {
    role: 1,
    grpName: 'Cleaners',
    grpUserPermission: 1025,
    grpAdminPermission: 0,
    grpGroupPermission: 0,
  };
  // The administrator's session creates the user together with the group it belongs to.
  await post('users', {
    s,
    name: 'ina',
    password: 'mop',
    accountType: 0,
    guid: '',
    ...group,
    grpCameras: '1027,5',
  });
  // The list is asked for with the new user's own session, as the administrator's could show more
  // than the group may see.
  const { body } = await get('getCameraList', { s: await logIn(1, 'ina', 'mop') });
  expect(body).toMatchObject({ Cameras: [{ name: 'Back door' }] });
});

test('a soft trigger that was switched on alarms its recorder until it goes off', async () => {
  const { get, post } = await startService({ recorders: ['warehouse'] });
  // The key has to be asked for as JSON; otherwise the body is a text and has no such property.
  const { key } = (await get('resourceKey', { output: 'json' })).body as { key: string };
  const toggle = (state: string) => post('trigger', { s: 12, tid: 3, state, key });
  await toggle('on');
  expect((await get('status', { s: 12 })).body).toMatchObject({
    statuses: [{ alarm: [3], serverStatus: 1 }],
  });
  // The empty list must match exactly, so a trigger that stayed on would be noticed.
  await toggle('off');
  expect((await get('status', { s: 12 })).body).toMatchObject({ statuses: [{ alarm: [] }] });
});
