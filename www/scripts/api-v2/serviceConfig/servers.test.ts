/*
 * Drives the service configuration client against a demo web service and checks how recorder
 * connections are discovered, added, changed, deleted, exported and imported. The tests call
 * `config` through two helpers that turn callbacks into promises: `answerOf` yields the response
 * status followed by the results, `resultsOf` the results alone. What comes back is then compared
 * with what the service lists afterwards or with the requests that the demo has recorded. Where a
 * special reply is needed, `demo.answer` sets it for one path before the call under test.
 */
import { expect, onTestFinished, test } from 'vitest';
import { startAdministration } from '../../../../test/browser/administrator';
import { answerOf, resultsOf } from '../../../../test/browser/answerOf';
import { startDemo } from '../../../../test/browser/demo';
import * as KZWEB2 from '..';

const { credStatus, ResponseStatus, urls } = KZWEB2;
const { notPresent, valid, invalid } = credStatus;

type Connection = KZWEB2.ServiceServerConfiguration;

/**
 * The administrator's view with ids, accounts and statuses. It asks the service again on each use,
 * so it shows what was really stored and not what the client still holds.
 */
const connectionsOf = async (config: KZWEB2.ServiceConfig) => {
  const [connections] = await resultsOf<[Connection[]]>((callback) => config.getServers(callback));
  return connections;
};

/** What everyone sees who opens the web service. */
const listOf = async (service: KZWEB2.Service) => {
  const [servers] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  // A recorder that needs a login reads like "North Gate, locked", so a single comparison covers
  // order, names and access.
  return servers.map(({ name, loginRequired }) => (loginRequired ? `${name}, locked` : name));
};

test('a recorder that was found is added, opened to all by its account, and removed with its sessions', async () => {
  const { demo, service, config } = await startAdministration({ recorders: ['depot'] });
  const [found] = await resultsOf<[KZWEB2.DiscoveryServer[]]>((callback) =>
    config.getDiscoveredServers(callback),
  );
  // The depot is connected from the start, and discovery is expected to leave such a recorder out.
  expect(found.map(({ name }) => name)).not.toContain('Harbour Depot');
  const gate = found.find(({ name }) => name === 'North Gate');
  // The model is copied from the found recorder itself, so this comparison pins down the other
  // values and leaves the model open.
  expect(gate).toEqual(
    new KZWEB2.DiscoveryServer('10.0.0.11', 22609, 'North Gate', '00-16-3E-10-00-11', gate?.model, 'SN-1001'),
  );

  // The id 0 stands for a connection that the service has not numbered yet; `addServer` replaces
  // it in this same object.
  const connection = new KZWEB2.ServiceServerConfiguration(0, gate?.address, gate?.port);
  // After the status come the restart flag, the connection itself and one status for each of its
  // two accounts, none of which has been set here.
  expect(await answerOf((callback) => config.addServer(callback, connection))).toEqual([
    new ResponseStatus(true),
    false,
    connection,
    notPresent,
    notPresent,
  ]);
  expect(connection.id).toBeGreaterThan(0);
  expect(await listOf(service)).toEqual(['Harbour Depot', 'North Gate, locked']);
  const [[, server]] = await resultsOf<[KZWEB2.Server[]]>((callback) => service.getServers(callback));
  // The umlaut, the space and the ampersand would arrive changed if the form were not encoded
  // properly.
  await resultsOf((callback) => server?.login(callback, 'operator', 'pä ss&1'));
  expect(await demo.openLogins()).toMatchObject({ recorder: 1 });

  // One working and one wrong account go out in the same update. The update as a whole succeeds,
  // and the two verdicts come back separately as `valid` and `invalid`.
  Object.assign(connection, { passthrough: true, username: 'operator', password: 'pä ss&1' });
  Object.assign(connection, { powerUser: true, powerUserUsername: 'operator', powerUserPassword: 'wrong' });
  expect(await answerOf((callback) => config.updateServer(callback, connection))).toEqual([
    new ResponseStatus(true),
    false,
    connection,
    valid,
    invalid,
  ]);
  // With the passthrough account in place, visitors no longer have to log in to the gate.
  expect(await listOf(service)).toEqual(['Harbour Depot', 'North Gate']);
  // Name and status come from the service and are absent from the local object, hence they are
  // added to the expectation.
  expect((await connectionsOf(config))[1]).toEqual({
    ...connection,
    name: 'North Gate',
    status: new KZWEB2.LoginStatus(valid, invalid),
  });
  // The last flag differs between the two recorders because the power user account of the gate was
  // refused.
  expect(await answerOf((callback) => config.status.getServerStatus(callback))).toEqual([
    new ResponseStatus(true),
    [
      new KZWEB2.ServerConfigStatus(2, true, true, true),
      new KZWEB2.ServerConfigStatus(connection.id, true, true, false),
    ],
  ]);

  expect(await answerOf((callback) => config.deleteServer(callback, connection))).toEqual([
    new ResponseStatus(true),
    false,
    connection,
  ]);
  expect(await listOf(service)).toEqual(['Harbour Depot']);
  // The session opened by the login above has to end together with the connection.
  expect(await demo.openLogins()).toMatchObject({ recorder: 0 });
});

test('a connection is read and sent in the words of the web service', async () => {
  const { demo, config } = await startAdministration();
  // The service says `user` and `friendlyName` where the client says `username` and `name`.
  // `autopopulate` is true here on purpose, because the client is expected to report false
  // whatever was sent.
  const sent = { id: 7, address: 'gate.test', port: 80, autopopulate: true, user: 'kim', password: 'k&1' };
  await demo.answer(urls.serviceConfigServers, {
    body: { success: true, servers: [{ ...sent, friendlyName: 'Gate', status: { powerUser: valid } }, {}] },
  });
  const [connection = new KZWEB2.ServiceServerConfiguration(), bare] = await connectionsOf(config);
  expect(connection).toMatchObject({
    username: 'kim',
    name: 'Gate',
    autopopulate: false,
    status: { passthrough: notPresent, powerUser: valid },
  });
  // An entry without any fields must equal a connection built without arguments, so missing values
  // fall back to the constructor's defaults.
  expect(bare).toEqual(new KZWEB2.ServiceServerConfiguration());

  // Drops the recorded GET, so that the first request found below is the update.
  await demo.forgetRequests();
  await demo.answer(urls.serviceConfigServers, { body: { success: true } });
  await resultsOf((callback) => config.updateServer(callback, connection));
  const [request] = await demo.requests(urls.serviceConfigServers);
  expect(request?.method).toBe('PUT');
  // The whole form is compared, including its order. Name, status and `autopopulate` are not part
  // of it, and the ampersand in the password arrives intact.
  expect(request?.form).toEqual([
    ['auth', ''],
    ['id', '7'],
    ['address', 'gate.test'],
    ['port', '80'],
    ['passthrough', 'false'],
    ['user', 'kim'],
    ['password', 'k&1'],
    ['timeout', '0'],
    ['powerUser', 'false'],
    ['powerUserUsername', ''],
    ['powerUserPassword', ''],
  ]);
});

// The first case leaves the demo to refuse a duplicate address with its own text. The second reply
// has an id but no word of success, and the third fails with status 500, whose text is replaced by
// the general one. In none of them may the id be taken over.
test.each([
  { answer: undefined, errorText: 'There is a connection to this address already' },
  { answer: { body: { id: 9 } }, errorText: 'An error occurred.' },
  { answer: { status: 500, body: { errorText: 'Broken' } }, errorText: 'An error occurred.' },
])('a connection that is not added for certain keeps its id: $errorText', async ({ answer, errorText }) => {
  const { demo, config } = await startAdministration();
  // Borrows address and port of an existing connection, which makes the new one a duplicate.
  const [{ address, port } = {}] = await connectionsOf(config);
  if (answer) await demo.answer(urls.serviceConfigServers, answer);
  const connection = new KZWEB2.ServiceServerConfiguration(0, address, port);
  const answered = await answerOf((callback) => config.addServer(callback, connection));
  // A failed call delivers the status alone, without restart flag, connection or account statuses.
  expect(answered).toEqual([new ResponseStatus(false, errorText)]);
  expect(connection.id).toBe(0);
});

test('recorders that connect by themselves are kept as they were set up', async () => {
  const { config } = await startAdministration();
  const server = new KZWEB2.ServiceRemoteServerConfiguration(0, 'barge', 20, true, 'skipper', 'k&1');
  const list = async () => {
    const [servers] = await resultsOf<[unknown]>((callback) => config.getRemoteServers(callback));
    return servers;
  };
  // Unlike `addServer`, this answer ends with the server, as there are no account statuses to
  // report.
  expect(await answerOf((callback) => config.addRemoteServer(callback, server))).toEqual([
    new ResponseStatus(true),
    false,
    server,
  ]);
  expect(server.id).toBeGreaterThan(0);
  // The same object is edited and sent again; its id, filled in by the addition, tells the service
  // which entry is meant.
  server.identifier = 'ferry';
  await resultsOf((callback) => config.updateRemoteServer(callback, server));
  expect(await list()).toEqual([server]);
  const [statuses] = await resultsOf<[unknown[]]>((callback) => config.status.getServerStatus(callback));
  // Such recorders come last in the status list and are marked by the final `true`. This one has
  // never connected, so its other flags are false.
  expect(statuses.at(-1)).toEqual(new KZWEB2.ServerConfigStatus(server.id, false, false, false, true));
  await resultsOf((callback) => config.deleteRemoteServer(callback, server));
  expect(await list()).toEqual([]);

  const settings = new KZWEB2.ServiceRemoteServerSettingsConfiguration(true, 35_112);
  await resultsOf((callback) => config.setRemoteServersSettings(callback, settings));
  expect(await resultsOf((callback) => config.getRemoteServersSettings(callback))).toEqual([settings]);
});

test('an exported list brings back what was changed and deleted since', async () => {
  const { demo, service, config } = await startAdministration({ recorders: ['depot', 'northGate'] });
  const before = await connectionsOf(config);
  const [text] = await resultsOf<[string]>((callback) => config.exportWfx(callback));
  // The defaults are there for the types; with the two recorders started above, both names get a
  // real connection.
  const [depot = new KZWEB2.ServiceServerConfiguration(), gate = depot] = before;
  // A copy is changed, because `before` has to keep the old values for the comparisons after the
  // import.
  await resultsOf((callback) =>
    config.updateServer(callback, Object.assign({ ...depot }, { passthrough: false })),
  );
  await resultsOf((callback) => config.deleteServer(callback, gate));
  expect(await listOf(service)).toEqual(['Harbour Depot, locked']);

  const [restart, imported] = await resultsOf<[boolean, Connection[]]>((callback) =>
    config.importWfx(callback, text),
  );
  expect(restart).toBe(false);
  // The answer to an imported text carries neither names nor statuses. Only reading the list
  // again, as the next check does, brings them back.
  expect(imported).toEqual(before.map((connection) => ({ ...connection, name: '', status: null })));
  expect(await connectionsOf(config)).toEqual(before);
  expect(await listOf(service)).toEqual(['Harbour Depot', 'North Gate, locked']);

  // With `true` as the third argument the text is taken as an address from which the service
  // fetches the list, and it travels in the field `url`.
  const [refused] = await answerOf((callback) => config.importWfx(callback, 'http://list.test/', true));
  expect(refused).toEqual(new ResponseStatus(false, 'The list could not be fetched'));
  const requests = await demo.requests(urls.serviceConfigServersWfx);
  expect(requests.at(-1)?.form).toEqual([
    ['auth', ''],
    ['url', 'http://list.test/'],
  ]);
});

/** A field of a form in which the user has chosen a file. */
function chooseFile(text: string): HTMLInputElement {
  // The `<i>` behind the field gives away its position: a field that was put back at the end of
  // the paragraph would change the markup.
  document.body.innerHTML = '<p><input type="file" name="chosen"><i></i></p>';
  // Registered before anything can fail, so the page is emptied for the next test in any case.
  onTestFinished(() => document.body.replaceChildren());
  // A `FileList` cannot be constructed directly, and `files` accepts nothing else, so a
  // `DataTransfer` has to supply one.
  const files = new DataTransfer();
  files.items.add(new File([text], 'list.ini'));
  const field = document.querySelector('input') ?? document.createElement('input');
  field.files = files.files;
  return field;
}

// The old version accepts the upload but its refusal does not reach the client, which is what
// `hearsRefusal: false` records. The newer one is tried with and without `ignoreXss`.
test.each([
  { version: '24.09.1.0', ignoreXss: true, hearsRefusal: true },
  { version: '24.09.1.0', ignoreXss: false, hearsRefusal: true },
  { version: '7.5.0.0', ignoreXss: false, hearsRefusal: false },
])('a chosen file is imported by version $version, cross-site rules ignored: $ignoreXss', async (given) => {
  const demo = await startDemo({ version: given.version });
  const service = new KZWEB2.Service(demo.url);
  // Set before the first request, so that the login already runs under the chosen rule.
  service.ignoreXss = given.ignoreXss;
  const { config } = service;
  await resultsOf((callback) => config.getAuthorization(callback, 'admin', 'service'));
  const [text] = await resultsOf<[string]>((callback) => config.exportWfx(callback));
  const before = await connectionsOf(config);
  // Empties the list one deletion at a time; whatever is listed after the import must then come
  // from the file.
  for (const connection of before) await resultsOf((callback) => config.deleteServer(callback, connection));

  const field = chooseFile(text);
  const page = document.body.innerHTML;
  // In contrast to an imported text, a file is answered with complete connections, names and
  // statuses included, and with a restart flag of `true`.
  expect(await answerOf((callback) => config.importWfx(callback, field))).toEqual([
    new ResponseStatus(true),
    true,
    before,
  ]);
  // The import may move the field, but afterwards the page must read exactly as before.
  expect(document.body.innerHTML).toBe(page);

  const [refused] = await answerOf((callback) => config.importWfx(callback, chooseFile('nonsense')));
  expect(refused.success).toBe(!given.hearsRefusal);
  await demo.forgetRequests();
  // Without a callback nobody wants the list, so the upload must go out and no request for the
  // servers may follow. There is nothing to await either, hence the polling.
  config.importWfx(undefined, chooseFile(text));
  await expect.poll(() => demo.requests(urls.serviceConfigServersWfx)).toHaveLength(1);
  expect(await demo.requests(urls.serviceConfigServers)).toEqual([]);
});

test('a file field comes back to the page also when an old web service never answers the upload', async () => {
  const demo = await startDemo({ version: '7.5.0.0' });
  const service = new KZWEB2.Service(demo.url);
  await resultsOf((callback) => service.config.getAuthorization(callback, 'admin', 'service'));
  await demo.answer(urls.serviceConfigServersWfx, { fault: 'silence' });
  // The timeout belongs to a configuration shared by the whole module, so the old value is
  // remembered and restored even if the test fails.
  const { requestTimeout } = KZWEB2.config;
  onTestFinished(() => {
    KZWEB2.config.requestTimeout = requestTimeout;
  });
  // The silent upload ends only by timeout; a second keeps the test short.
  KZWEB2.config.requestTimeout = 1000;

  const field = chooseFile('[server]');
  const page = document.body.innerHTML;
  const [status] = await answerOf((callback) => service.config.importWfx(callback, field));
  expect(status.success).toBe(true); // the upload itself stays unseen, but the list is there
  expect(document.body.innerHTML).toBe(page);
});

test('the browser saves an exported list under any name, and the page stays', async () => {
  const { demo, config } = await startAdministration();
  // Space, ampersand, equals sign and umlaut would each break a query that was put together
  // without encoding.
  const name = 'Süd & Nord=1.ini';
  expect(await answerOf((callback) => config.exportWfx(callback, name))).toEqual([new ResponseStatus(true)]);
  // The test does not count on the download having reached the demo by the time the callback runs.
  await expect.poll(() => demo.requests(urls.serviceConfigServersWfx)).toHaveLength(1);
  const [request] = await demo.requests(urls.serviceConfigServersWfx);
  expect(request?.query).toEqual([
    ['auth', config.authToken],
    ['filename', name],
  ]);
});
