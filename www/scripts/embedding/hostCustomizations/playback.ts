/** What the web service has told last of the search that is shown. */
type Told = {
  search: string | number;
  time?: Date;
  /** Questions since the last answer. A pause asks none, so that it is no silence. */
  unanswered: number;
  /** When the question was sent that has brought `time`. */
  askedAt: number;
};

let told: Told | undefined;

type Question = { search: string | number; askedAt: number };

/** What each script has asked. `kzweb` hands every answer to the last one who has asked. */
const questions = new WeakMap<Element, Question>();

/** Asks where the search stands, and whether it has stopped. This happens once a second. */
export function askSearch(search: string | number, takeTime: (time: Date) => void): void {
  const { kzweb } = window;
  if (told?.search !== search) told = { search, unanswered: 0, askedAt: 0 };
  const present = told;
  present.unanswered += 1;
  const question = { search, askedAt: performance.now() };
  kzweb.getTime(search, (time: Date | -1) => {
    const { currentScript } = document;
    const { search: asked, askedAt } = (currentScript && questions.get(currentScript)) ?? question;
    if (window.search !== search || asked !== search) return;
    // On a slow road answers overtake each other, and the clock would jump back.
    if (time !== -1 && askedAt >= present.askedAt) {
      Object.assign(present, { time, unanswered: 0, askedAt });
      takeTime(time);
    }
    if (window.isPaused) return; // an answer that comes after the user has gone on would pause it once more
    kzweb.checkSearch(search, (hasStopped) => {
      if (hasStopped && window.search === search) window.pause();
    });
  });
  const script = document.getElementById(kzweb.nodeID);
  if (script) questions.set(script, question);
}

/** Questions without an answer, one a second, after which a picture that is missing may have another reason than a gap. */
const DOUBTFUL_SILENCE = 3;
/** The same, after which the web service has forgotten the search, as it does when it restarts. */
const LOST_SILENCE = 10;

const countUnanswered = (): number => (told?.search === window.search ? told.unanswered : 0);

/** Whether the web service tells where the search stands, so that a picture that is missing was never recorded. */
export const isSearchAnswering = (): boolean =>
  told?.time !== undefined && countUnanswered() <= DOUBTFUL_SILENCE;

export const isSearchLost = (): boolean => countUnanswered() > LOST_SILENCE;

/** Whether the user has paused the search for which a new one is to stand in. */
let wasPaused = false;

/** Goes on with a new search where the last one was. */
export function resumeSearch(): void {
  const { kzweb, pageArgs, WINDOW_START } = window;
  // A search begins that much before the time that is wanted.
  if (told?.time) pageArgs.time = kzweb.Date2IETF(new Date(told.time.getTime() + WINDOW_START));
  wasPaused = window.isPaused;
  window.initPlayback();
}

/** Has a new search play as the viewer does: each begins at normal speed. */
export function matchViewer(search: string | number): void {
  const { vcrSpeed, kzweb } = window;
  if (wasPaused) window.pause();
  else if (vcrSpeed !== 1) kzweb.playspeed(search, vcrSpeed * 100, () => {});
  wasPaused = false;
}

/** Another time is wanted now than the one that was played before. */
export function forgetTime(): void {
  told = undefined;
}

/** What is wanted now has nothing to do with what was played before. */
export function forgetSearch(): void {
  forgetTime();
  wasPaused = false;
}
