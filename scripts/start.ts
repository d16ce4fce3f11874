/** Starts the demo web service and the client, and prints the addresses to open. */
import { createServer } from 'vite';
import { startOnFreePort } from '../demo/startOnFreePort';

const host = process.env.HOST ?? '127.0.0.1';

// A web service of one's own takes the place of the demo: WEB_SERVICE=https://video.example.test npm start
const demo = process.env.WEB_SERVICE ? undefined : await startOnFreePort({ host, port: 8081 });
process.env.VITE_DEMO_URL = process.env.WEB_SERVICE ?? demo?.url;

const client = await createServer({ server: { host, port: Number(process.env.PORT ?? 8080) } });
await client.listen();
const [address] = client.resolvedUrls?.local ?? [];
console.log(`\nOpen ${address}\nInside a fake phone: ${address}?phone`);
if (demo) {
  console.log(`\nThe demo web service runs at ${demo.url}`);
  console.log('It needs no log-in. To try one all the same: admin, with the password harbour');
}
console.log('\nCtrl-C ends it.');

for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.once(signal, async () => {
    await Promise.all([client.close(), demo?.stop()]);
    process.exit(0);
  });
}
