import { askSearch } from './playback';
import { followSearch } from './sessions';
import { addressOf } from './Viewer';

/** What the clock has still to tell of: a frame, and the search that it belongs to. */
let news: { search: string | number; time: Date } | undefined;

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
  if (window.isPaused && !(window.isStep && news)) return; // a step ends with its frame
  window.isStep = false;
  const { search } = window;
  const frame = news?.search === search ? news : undefined;
  news = undefined;
  if (search !== -1) {
    askSearch(search, (time) => frame && showTime(time));
    return;
  }
  if (frame) showTime(frame.time);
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
