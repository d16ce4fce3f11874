import './globals';
import { applySystemLocale } from './localization';

if (import.meta.env.DEV && new URLSearchParams(location.search).has('phone')) {
  const { startRemotePhone } = await import('./ovra.app.bundle/host/fake/startRemotePhone');
  startRemotePhone();
}

// The application's modules translate some texts while they load: the language comes first.
await applySystemLocale(KZ);
const { startApp } = await import('./ovra.app.bundle/startApp');
const container = document.getElementById('ovra-app');
if (!container) throw new Error('The page has no element for the application.');
await startApp(container);
