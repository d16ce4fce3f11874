/*
 * Starts the application step by step, each awaited before the next: globals, a simulated phone if
 * wanted, the language, the application's code and finally the start in the page's element.
 */
import './globals';
import { applySystemLocale } from './localization';
import { loadPersistently } from './ovra.app.bundle/libs/loadPersistently';

const switches = new URLSearchParams(location.search);
// Works in development only, and "agreement" counts only together with "phone", as in
// ?phone&agreement.
if (import.meta.env.DEV && switches.has('phone')) {
  const { startRemotePhone } = await import('./ovra.app.bundle/host/fake/startRemotePhone');
  await startRemotePhone();
  if (switches.has('agreement')) {
    const { sampleAgreement } = await import('./ovra.app.bundle/host/fake/sampleAgreement');
    const { OemContent } = await import('./ovra.app.bundle/libs/OemContent');
    OemContent.eula = sampleAgreement;
  }
}

await applySystemLocale(KZ);
const { followResets, startApp } = await loadPersistently(() => import('./ovra.app.bundle/startApp'));
const container = document.getElementById('ovra-app');
if (!container) throw new Error('The page has no element for the application.');
followResets(() => location.reload());
await startApp(container);
