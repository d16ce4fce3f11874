import '../../css/advanced.css';
import './core/reflectAria';
import { render } from 'lit-html';
import { frame } from './frame';
import { publishNamespace } from './KZ';
import { offerNewPage } from './kit/loadLate';
import { loadTexts } from './loadTexts';
import { hearOfLogin } from './systems/hearOfLogin';
import { mayStart } from './systems/leaveService';
import { tokenVault } from './systems/tokenVault';
import { wireUp } from './wireUp';

publishNamespace();
addEventListener('vite:preloadError', offerNewPage);
// What was stored is restored while everything is wired up, in one go, and that can't wait for the vault. Nor may the frame be
// there much sooner: its buttons would do nothing. The late parts need this script, so there is no top-level await in it.
void Promise.all([loadTexts(), tokenVault.open(), hearOfLogin()]).then(() => {
  const language = globalThis.KZ?.localization?.lang;
  if (language) document.documentElement.lang = language.replace('_', '-'); // for screen readers and the choice of fonts
  const place = document.getElementById('client');
  if (place) render(frame(), place);
  if (mayStart()) wireUp();
});
