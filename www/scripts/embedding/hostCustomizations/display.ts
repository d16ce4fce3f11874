import { followSearch } from './sessions';
import { addressOf } from './Viewer';

/** What the clock has still to tell of: a frame, and the search that it belongs to. */
let news: { search: string | number; time: Date } | undefined;

/** What the web service has told last of the search that is shown, and when: at first, when it was first asked. */
let told: { search: string | number; time?: Date; at: number } | undefined;

/** Milliseconds without an answer, which is asked for once a second. */
const getSilence = (): number => (told?.search === window.search ? performance.now() - told.at : 0);

/** Whether the web service tells where the search stands, so that a picture that is missing was never recorded. */
export const isSearchAnswering = (): boolean => told?.time !== undefined && getSilence() < 3000;

/** A web service that has restarted knows the search no more. */
export const isSearchLost = (): boolean => getSilence() > 10_000;

/** Goes on with a new search at the time of the last one. */
export function resumeSearch(): void {
  const { kzweb, pageArgs, WINDOW_START } = window;
  // A search begins that much before the time that is wanted.
  if (told?.time) pageArgs.time = kzweb.Date2IETF(new Date(told.time.getTime() + WINDOW_START));
  window.search = -1;
  followSearch();
  window.initPlayback();
}

/** The clock goes on with the frames alone, so that it stands beside a picture that stands. */
export function noteFrame(time: Date): void {
  news = { search: window.search, time };
}

/** Nothing is seen any more. */
export function emptyClock(): void {
  news = undefined;
  document.getElementById('cameraTime')?.replaceChildren();
}

/** Shows the time of the frame that is seen. */
export function printDate(): void {
  followSearch();
  if (window.dateTimer === -1) {
    window.updatePrintDateInterval();
    window.setDateStyle(window.search === -1 ? 'live' : 'recorded');
  }
  if (window.isPaused && !window.isStep) return;
  const { search, kzweb } = window;
  const frame = news?.search === search ? news : undefined;
  news = undefined;
  if (search === -1) {
    if (frame) showTime(frame.time);
    window.isStep = false;
    return;
  }
  if (told?.search !== search) told = { search, at: performance.now() };
  kzweb.getTime(search, (time: Date | -1) => {
    if (window.search !== search) return;
    if (time !== -1) told = { search, time, at: performance.now() };
    if (time !== -1 && frame) showTime(time);
    kzweb.checkSearch(search, (hasStopped) => {
      if (hasStopped && window.search === search) window.pause();
    });
  });
}

const clock = new Intl.DateTimeFormat(undefined, {
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
  timeZoneName: 'short',
});
const calendar = new Intl.DateTimeFormat(undefined, {
  weekday: 'long',
  month: 'long',
  day: 'numeric',
  year: 'numeric',
});

function showTime(time: Date): void {
  const display = document.getElementById('cameraTime');
  if (display) display.textContent = `${clock.format(time)} ${calendar.format(time)}`;
}

export function updatePrintDateInterval(): void {
  clearInterval(window.dateTimer);
  window.dateTimer = window.setInterval(() => window.printDate(), 1000);
}

/** How long an error text stays, in milliseconds. */
const ERROR_TIME = 1500;

export function showError(message: string): void {
  const status = document.getElementById('camStat');
  if (!status) return;
  if (window.errT === -2) {
    status.style.backgroundImage = `url("${addressOf('static/image/50black.png')}")`;
  }
  status.textContent = message;
  clearTimeout(window.errT);
  window.errT = window.setTimeout(() => window.clearError(), ERROR_TIME);
}
