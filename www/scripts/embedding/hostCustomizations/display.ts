import { followSearch } from './sessions';
import { addressOf, isRecording } from './Viewer';

/** Shows the time of the video. */
export function printDate(): void {
  followSearch();
  if (window.dateTimer === -1) {
    window.updatePrintDateInterval();
    window.setDateStyle(window.search === -1 ? 'live' : 'recorded');
  }
  if (window.isPaused && !window.isStep) return;
  const { search, kzweb } = window;
  if (search === -1) {
    if (isRecording()) return; // the clock would pass for the time of a recording that is still to come
    showTime(new Date());
    window.isStep = false;
    return;
  }
  kzweb.getTime(search, (time: Date | -1) => {
    if (window.search !== search) return;
    if (time !== -1) showTime(time);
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
