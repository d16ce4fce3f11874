import { type LinkState, Repetition } from '@brinmoor/chain';
import { SOURCE_LANGUAGE } from './core/texts';

/** A script that puts the texts of the user's language on the page. The page has it fetched beforehand. */
const ADDRESS = 'resource.web?resource=advanced';

/** Milliseconds for which the page stays empty without them. */
const PATIENCE = 10_000;

/** Notes in the history of the page, which outlives it, whether it has begun anew for its texts. */
const noteReload = (isReloaded: boolean) => history.replaceState({ ...history.state, isReloaded }, '');

/**
 * Loads the texts of the user's language. Where they fail to come, the client starts in the language that it is written in, and
 * anew once they are there, unless somebody is at work by then. It does so once: where they
 * always come late, it would never end.
 */
export async function loadTexts(): Promise<void> {
  let state: LinkState = 'notAsked';
  const enter = (next: LinkState) => {
    state = next;
    repetition.follow();
  };
  const ask = async () => {
    enter('asking');
    enter((await loadScript()) ? 'known' : 'failed');
  };
  const repetition = new Repetition({
    owner: '',
    getState: () => state,
    ask: () => void ask().then(() => state === 'known' && beginAnew()),
  });
  await ask();
  if (findLanguage()) noteReload(false); // the next time that they are late is another matter
}

const findLanguage = () => globalThis.KZ?.localization?.lang;

/** Tells whether the texts are there. */
function loadScript(): Promise<boolean> {
  const script = document.createElement('script');
  const isOver = new Promise((resolve) => {
    script.addEventListener('load', resolve);
    script.addEventListener('error', resolve);
    setTimeout(resolve, PATIENCE);
  });
  script.src = ADDRESS;
  document.head.append(script);
  return isOver.then(() => findLanguage() !== undefined);
}

function beginAnew(): void {
  const isUntouched = navigator.userActivation?.hasBeenActive === false;
  if (!isUntouched || findLanguage() === SOURCE_LANGUAGE || history.state?.isReloaded) return;
  noteReload(true);
  location.reload();
}
