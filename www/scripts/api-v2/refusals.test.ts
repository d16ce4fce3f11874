/*
 * Checks which error text reaches the callback when a recorder refuses a call. Each row of the
 * table names an address, the list its reply would hold, the three texts expected and the call
 * itself. The test prepares three answers at that address, makes the call three times in a row and
 * compares the texts in that order.
 */
import { expect, test } from 'vitest';
import { answerOf } from '../../../test/browser/answerOf';
import { startRecorders } from '../../../test/browser/recorders';
import * as KZWEB2 from '.';

const { urls } = KZWEB2;

/**
 * The callback comes first, as in the calls themselves. A row makes any further arguments from
 * `gate`, so that the request goes to the demo where the answers wait.
 */
type Call = (
  callback: (status: KZWEB2.ResponseStatus, ...results: unknown[]) => void,
  gate: KZWEB2.Server,
) => void;

/**
 * The first text comes from the recorder's reply, the second from the client. A row that expects
 * `general` thus says that the call doesn't pass on the recorder's words.
 */
const told = 'Session expired';
const general = 'An error occurred.';

/**
 * Only the service of `gate` is used, for the link as well as for the profile.
 */
const profileOf = ({ service }: KZWEB2.Server) => {
  const link = new KZWEB2.EventMonitorLink(service, null, '', new KZWEB2.EventMonitorLinkSource());
  return new KZWEB2.EventMonitorProfile(service, 'Night', 0, '', false, false, [link]);
};
const bookmarkOf = (gate: KZWEB2.Server) =>
  new KZWEB2.Bookmark('Van', '', new Date(), new Date(), [new KZWEB2.BookmarkItem(gate, 771, 0)]);

/** What each call reports when it is refused, when the request fails, and when it is refused beside an empty list. */
const calls: [path: string, list: string, reported: [string, string, string], call: Call][] = [
  [urls.getViewList, 'Views', [told, general, told], (done, gate) => gate.service.getViews(done, gate)],
  [urls.map, 'maps', [told, general, told], (done, gate) => gate.service.getMaps(done, gate)],
  [urls.groups, 'groups', [told, general, told], (done, gate) => gate.service.getGroups(done, gate)],
  [urls.tours, 'tours', [told, general, told], (done, gate) => gate.service.getTours(done, gate)],
  [urls.getCameraList, 'Cameras', [told, general, told], (done, gate) => gate.getCameras(done)],
  [urls.audio, 'audio', [general, general, general], (done, gate) => gate.getAudioDevices(done)],
  [
    urls.videoexport,
    'filenames',
    [told, general, told],
    (done, gate) => gate.videoExport(done, [], 'mp4', new Date(), new Date()),
  ],
  [
    urls.videoexport,
    'size',
    [general, general, general],
    (done, gate) => new KZWEB2.VideoExport(gate, 'e1').getStatus(done),
  ],
  [
    urls.videoexport,
    'status',
    [general, general, general],
    (done, gate) => new KZWEB2.VideoExport(gate, 'e1').endExport(done),
  ],
  [
    urls.search,
    'videoInfo',
    [told, general, told],
    (done, gate) => KZWEB2.getSearch(done, [new KZWEB2.Camera(gate, 1)], new Date(), new Date()),
  ],
  [
    urls.searchStatus,
    'status',
    [told, general, told],
    (done, gate) => new KZWEB2.Search('9', [new KZWEB2.Camera(gate, 1)]).getStatus(done),
  ],
  [
    urls.metadata,
    'cameras',
    [told, 'No permission to search.', told],
    (done, gate) => KZWEB2.getMetadata(done, [new KZWEB2.Camera(gate, 1)], new Date(), new Date()),
  ],
  [
    urls.status,
    'camera',
    [told, general, told],
    (done, gate) => gate.getStatus(done, [new KZWEB2.Camera(gate, 1)]),
  ],
  [urls.status, 'statuses', [told, general, told], (done, gate) => gate.getServerStatus(done)],
  [
    urls.securityIntegrationDevices,
    'devices',
    [told, general, told],
    (done, gate) => gate.getSecurityIntegrationsDevices(done),
  ],
  [urls.serverSerialInfo, 'serial', [told, general, told], (done, gate) => gate.getSerialInfo(done)],
  [urls.serialDevices, 'uart', [told, general, told], (done, gate) => gate.getSerialDevices(done)],
  [urls.serialProfiles, 'profiles', [told, general, told], (done, gate) => gate.getSerialProfiles(done)],
  [urls.events, 'events', [told, general, told], (done, gate) => gate.getEvents(done)],
  [urls.analyticRules, 'rules', [told, told, told], (done, gate) => gate.getAnalyticRules(done)],
  [
    urls.eventMonitoring,
    'profiles',
    [told, told, told],
    (done, gate) => gate.service.getEventMonitorProfiles(done, gate),
  ],
  [
    urls.eventMonitoring,
    'profile',
    [told, told, told],
    (done, gate) => gate.service.createEventMonitorProfile(done, profileOf(gate)),
  ],
  [urls.bookmarkCases, 'cases', [told, told, told], (done, gate) => gate.service.getCases(done, [gate])],
  [
    urls.bookmarkCases,
    'case',
    [told, told, told],
    (done, gate) => gate.service.createCase(done, new KZWEB2.Case([gate])),
  ],
  [urls.bookmark, 'bookmarks', [told, told, told], (done, gate) => gate.service.getBookmarks(done, [gate])],
  [
    urls.bookmark,
    'bookmark',
    [told, told, told],
    (done, gate) => gate.service.createBookmark(done, bookmarkOf(gate)),
  ],
];

// The title is filled from the first three elements of a row. The list is among them because an
// address can occur more than once, as `urls.videoexport` does with `filenames`, `size` and
// `status`.
test.each(calls)('a refused %s (%s) is reported as %j', async (path, list, reported, call) => {
  // Each row starts recorders of its own, so no prepared answer is left over for the next.
  const { demo, gate } = await startRecorders();
  const refusal = { success: false, errorText: told };
  // The empty list is the trap: a call that looks only for its list, such as `Views: []`, would
  // take this refusal for a success with nothing in it.
  const withList = { ...refusal, [list]: [] };
  // The answers are used up in this order: a refusal in an ordinary reply, the same with status
  // 403, and the one beside an empty list. For `urls.metadata` they have to give the recorder's
  // text, "No permission to search." and the recorder's text again.
  await demo.answer(path, { body: refusal }, { status: 403, body: refusal }, { body: withList });

  const report = async () => {
    const [{ success, errorText }] = await answerOf((callback) => call(callback, gate));
    // A success becomes a text too, which equals none of the expected ones, so a refusal that was
    // overlooked shows up in the comparison.
    return success ? 'a success' : errorText;
  };

  // The elements are awaited one after the other. Calls made all at once could get each other's
  // answers.
  expect([await report(), await report(), await report()]).toEqual(reported);
});
