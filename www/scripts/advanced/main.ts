import '../../css/advanced.css';
import { render } from 'lit-html';
import { frame } from './frame';
import { publishNamespace } from './KZ';
import { loadTexts } from './loadTexts';
import { mayStart } from './systems/leaveService';
import { readTokens } from './systems/tokenVault';
import { wireUp } from './wireUp';

publishNamespace();
await loadTexts();
const language = globalThis.KZ?.localization?.lang;
if (language) document.documentElement.lang = language.replace('_', '-'); // for screen readers and the choice of fonts
const place = document.getElementById('client');
if (place) render(frame(), place);
// What was stored is restored while everything is wired up, in one go, and that can't wait for the vault.
void readTokens().then(() => {
  if (mayStart()) wireUp();
});
