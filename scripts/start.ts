/** Starts the demo web services and the client, and prints the addresses to open. */
import { createServer } from 'vite';
import { startHostPage } from '../demo/hostPage/startHostPage';
import { startOutages } from '../demo/outages';
import { cameraIds } from '../demo/site/depot/cameras';
import { startOnFreePort } from '../demo/startOnFreePort';
import { writeCameraAddress } from '../www/scripts/advanced/address/writeAddress';
import { pages } from '../www/scripts/api-v2/head/pages';

const host = process.env.HOST ?? '127.0.0.1';

/**
 * One after the other, as the host page needs the address of the smaller service, which is known
 * only once that has started.
 */
async function startDemos() {
  const small = await startOnFreePort({ host, port: 8081, version: '24.09.2.0' });
  startOutages(small);
  small.addDisplay('Gatehouse Screen', 2000);
  small.addDisplay('Canteen Screen');
  // The list gives nine recorders: four different ones, and `campus` five times.
  const larger = await startOnFreePort({
    host,
    port: 8082,
    name: 'Millbrook College',
    version: '24.06.1.0', // outdated, so that a newcomer meets an alert
    recorders: [
      'northGate',
      'warehouse',
      'oldMill',
      'fieldStation',
      'campus',
      'campus',
      'campus',
      'campus',
      'campus',
    ],
  });
  return { small, larger, hostPage: await startHostPage(small.url, 8090, host) };
}

/** Another name of this machine, by which browsers take the client for another site. */
const toOtherOrigin = (url: string) =>
  url.includes('//localhost') ? url.replace('localhost', '127.0.0.1') : url.replace('127.0.0.1', 'localhost');

// A web service of one's own takes the place of the demo: WEB_SERVICE=https://video.example.test npm start
const demos = process.env.WEB_SERVICE ? undefined : await startDemos();
// These have to be set before `createServer`, which takes variables with the prefix `VITE_` from
// the environment when it resolves its configuration. With a web service of one's own, the other
// two are empty strings.
process.env.VITE_DEMO_URL = process.env.WEB_SERVICE ?? demos?.small.url;
process.env.VITE_LARGER_DEMO_URL = demos?.larger.url ?? '';
// The address ends with a slash, so the path is appended without one; the links printed below rely
// on the same.
process.env.VITE_PUSH_NETWORK_URL = demos ? `${demos.small.url}pushNetwork` : '';

const client = await createServer({ server: { host, port: Number(process.env.PORT ?? 8080) } });
await client.listen();
const { local = [], network = [] } = client.resolvedUrls ?? {};
/**
 * Local addresses come first, so one of them is preferred wherever there is any.
 */
const [address = ''] = [...local, ...network]; // with an address of the network as HOST, there is no local one
console.log(`\nOpen ${address}\nInside a fake phone: ${address}?phone`);
if (local.length > 0) {
  console.log(`As a second device, which keeps data of its own: ${toOtherOrigin(address)}`);
  for (const other of network) console.log(`On another device in this network: ${other}`);
}
if (demos) {
  // Only possible now: the services started before the client, whose address is known once it
  // listens.
  demos.small.setWebRoot(address);
  demos.larger.setWebRoot(address);
  const { frontDoor, loadingDock, mainGate, yard } = cameraIds;
  const fourCameras = writeCameraAddress('2', [frontDoor, loadingDock, mainGate, yard]);
  console.log(`\nThe browser client, for a desktop: ${demos.small.url}${pages.advanced}`);
  // The cameras stand behind the `#`, a part of the address that the browser keeps to itself and
  // doesn't send to the service.
  console.log(`With four cameras open: ${demos.small.url}${pages.advanced}#${fourCameras}`);
  console.log(`With nine recorders, its systems: ${demos.larger.url}${pages.advanced}`);
  console.log(`A page of another product, which shows its video: ${demos.hostPage.url}`);
  console.log(`\nThe demo web service runs at ${demos.small.url}`);
  console.log('It needs no log-in. To try one all the same: admin, with the password harbour');
  console.log(
    'Its doors want that log-in, its burglar alarm the access code 2468, and its yard gates nothing',
  );
  console.log('Its displays, for "Video Push": Gatehouse Screen, and Canteen Screen, which is out of order');
  console.log(`\nA larger one, with nine recorders, runs at ${demos.larger.url}`);
  console.log('Its recorders North Gate and Field Station want a log-in: admin, with the password gate');
}
console.log('\nCtrl-C ends it.');

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  // A handler replaces the default end of the process, hence the explicit `exit`. As it is there
  // only `once`, a second Ctrl-C ends the process at once, even if something is slow to close.
  process.once(signal, async () => {
    demos?.hostPage.stop();
    // Without demos the optional calls give `undefined`, which `Promise.all` accepts, so only the
    // client is waited for.
    await Promise.all([client.close(), demos?.small.stop(), demos?.larger.stop()]);
    process.exit(0);
  });
}
