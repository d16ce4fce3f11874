/** How often in a row "Back" stays in the application before anybody touches the page again. */
const STEPS = 10;

/** How many of the page's own entries in the history lie below the present one. Nothing while "Back" isn't for the application. */
let place: number | undefined;

const readPlace = (): number => history.state?.place ?? 0;

function addEntries(): void {
  place = readPlace();
  while (place < STEPS) {
    place += 1;
    history.pushState({ place }, '');
  }
}

function onPopState(): void {
  const last = place;
  place = readPlace();
  if (last === undefined || place >= last) return; // on the way out, or forward
  document.dispatchEvent(new Event('backbutton'));
  // Firefox leaves out all entries that nobody has touched, and gets here at once.
  if (place === 0) addEntries();
}

/**
 * Makes "Back" of a browser the back button that a phone has, until the returned function is called. The page adds entries
 * to its history, so that there is something to go back to. Chromium leaves out those that were added without a touch: each
 * touch adds what the last steps have taken, and not the steps themselves.
 */
export function followBrowserBack(): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const onTouch = ({ isTrusted }: Event) => isTrusted && addEntries();
  // A screen reader only clicks. A click may be kept from the page when a finger has already done what it means.
  for (const type of ['pointerup', 'click']) addEventListener(type, onTouch, { capture: true, signal });
  addEventListener('popstate', onPopState, { signal });
  const onReturn = () => {
    place = readPlace();
  };
  addEventListener('pageshow', onReturn, { signal });
  onReturn();
  return () => {
    listening.abort();
    place = undefined;
  };
}

/** Goes back to what was shown before the application. */
export function leaveByBrowserBack(): void {
  if (place === undefined) return;
  // Where that is nothing, the browser's next "Back" is its own: it may close the window.
  const isFirst = history.length <= STEPS + 1;
  const steps = isFirst ? place : place + 1;
  place = undefined;
  if (steps > 0) history.go(-steps); // by none, the page would load anew
}
