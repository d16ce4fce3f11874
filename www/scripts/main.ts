import './globals';
import { applySystemLocale } from './localization';

// The application's modules translate some texts while they load: the language comes first.
await applySystemLocale(KZ);
const { startApp } = await import('./ovra.app.bundle/startApp');
await startApp();
