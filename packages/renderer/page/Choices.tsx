/*
 * Draws the bar of selectors and turns each choice into a change of the page's address. Assigning
 * `location.search` loads the page again, so no choice is held in React state: `readOptions` reads
 * the new address, and the selectors show what it found. A kind that doesn't suit the new mode is
 * dropped there.
 */
import styles from './Page.module.css';
import type { Options } from './readOptions';
import { LIVE_KINDS, RECORDED_KINDS } from './sources';

/**
 * A number from the address that isn't among these, say 6, is appended, so the selector can still
 * show it.
 */
const PANELS = [1, 4, 9, 16];
const MINUTE = 60_000;

/** Opens the page anew with some fields of its address changed; an empty one is taken out. */
function go(fields: Record<string, string>): void {
  const query = new URLSearchParams(location.search);
  for (const [name, value] of Object.entries(fields)) {
    if (value) query.set(name, value);
    else query.delete(name);
  }
  location.search = `${query}`;
}

function goBack(minutes: number): void {
  // Counts back from the last whole minute. At 12:20:40, `goBack(15)` asks for 12:04 to 12:19,
  // fifteen minutes that ended over a minute ago.
  const ago = (count: number) => new Date(MINUTE * (Math.floor(Date.now() / MINUTE) - count)).toISOString();
  go(minutes > 0 ? { start: ago(minutes + 1), end: ago(1) } : { start: '', end: '' });
}

/** The bar on top. Everything that it sets stands in the page's address. */
export const Choices = ({ options: { panels, kind, range } }: { options: Options }) => (
  <header className={styles.choices}>
    <h1>Renderer</h1>
    <select aria-label="Time" value={range ? 15 : 0} onChange={({ target }) => goBack(Number(target.value))}>
      <option value={0}>Live</option>
      <option value={15}>Recorded</option>
    </select>
    <select aria-label="Panels" value={panels} onChange={({ target }) => go({ panels: target.value })}>
      {[...new Set([...PANELS, panels])].map((count) => (
        <option key={count} value={count}>
          {count === 1 ? '1 panel' : `${count} panels`}
        </option>
      ))}
    </select>
    <select aria-label="Kind" value={kind ?? ''} onChange={({ target }) => go({ kind: target.value })}>
      <option value="">Best kind</option>
      {(range ? RECORDED_KINDS : LIVE_KINDS).map((name) => (
        <option key={name}>{name}</option>
      ))}
    </select>
  </header>
);
