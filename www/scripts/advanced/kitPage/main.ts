/*
 * Shows the list of exhibits and the one whose title stands in the hash of the address. The choice
 * is made once, while the script runs, and a new hash reloads the page, so that no timer or
 * subscription of the former exhibit lives on.
 */
import '../../../css/advanced.css';
import './kitPage.css';
import { html, render } from 'lit-html';
import type { Exhibit } from './Exhibit';

/**
 * Being eager, the modules are there at once, without a promise.
 */
const files = import.meta.glob<Exhibit>('./exhibits/*.ts', { eager: true, import: 'default' });
const exhibits = Object.values(files).toSorted((one, other) => one.title.localeCompare(other.title));
const asked = decodeURIComponent(location.hash.slice(1));
/**
 * An empty or unknown hash leads to the first title of the alphabet.
 */
const exhibit = exhibits.find(({ title }) => title === asked) ?? exhibits[0];

const current = (title: string) => (title === exhibit?.title ? 'page' : 'false');

/** The list of exhibits, and the one that the address names. */
function draw(place: HTMLElement) {
  render(
    html`
      <nav aria-label="Exhibits">
        ${exhibits.map(({ title }) => html`<a href=${`#${title}`} aria-current=${current(title)}>${title}</a>`)}
      </nav>
      <main><h1>${exhibit?.title}</h1></main>
    `,
    place,
  );
  const main = place.querySelector('main');
  if (main) exhibit?.show(main);
}

addEventListener('hashchange', () => location.reload());
const place = document.getElementById('kitPage');
if (place) draw(place);
