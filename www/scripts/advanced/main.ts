import '../../css/advanced.css';
import { render } from 'lit-html';
import { frame } from './frame';
import { publishNamespace } from './KZ';
import { loadTexts } from './loadTexts';
import { mayStart } from './systems/leaveService';
import { readTokens } from './systems/tokenVault';
import { wireUp } from './wireUp';

publishNamespace();
// A top-level await would keep the build from having the late parts share what stands in the first script.
void loadTexts().then(async () => {
  const language = globalThis.KZ?.localization?.lang;
  if (language) document.documentElement.lang = language.replace('_', '-'); // for screen readers and the choice of fonts
  const place = document.getElementById('client');
  if (place) render(frame(), place);
  // What was stored is restored while everything is wired up, in one go, and that can't wait for the vault.
  await readTokens();
  if (mayStart()) wireUp();
});
