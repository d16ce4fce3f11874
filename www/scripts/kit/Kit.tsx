/*
 * Shows one exhibit at a time, with links to all of them. The choice is kept in the hash of the
 * address alone: a link changes it, `listenToAddress` tells React, and the title from
 * `readAddress` picks the exhibit.
 */
import { useSyncExternalStore } from 'react';
import { GlobalDialogContainer } from '../ovra.app.bundle/GlobalDialogContainer';
import { ModalContainer } from '../ovra.app.bundle/modals/ModalContainer';
import type { Exhibit } from './Exhibit';
import styles from './Kit.module.css';

const files = import.meta.glob<Exhibit>('./exhibits/*.tsx', { eager: true, import: 'default' });
/**
 * Sorted by title, not by file: `actionMenu.tsx` is listed as "Corner menu", after "Buttons".
 */
const exhibits = Object.values(files).toSorted((one, other) => one.title.localeCompare(other.title));

/**
 * Defined outside the component, since React would subscribe anew whenever it got another
 * function.
 */
const listenToAddress = (onChange: () => void) => {
  window.addEventListener('hashchange', onChange);
  return () => window.removeEventListener('hashchange', onChange);
};
/**
 * A blank in a title comes back encoded: `#Corner%20menu` has to become "Corner menu" to be found.
 */
const readAddress = () => decodeURIComponent(location.hash.slice(1));

/** The list of families is wider than a phone. */
const showInList = (link: HTMLAnchorElement | null) => {
  link?.scrollIntoView({ block: 'nearest', inline: 'center' });
};

/** The list of all families of widgets, and the one that the address names. */
export function Kit() {
  const chosen = useSyncExternalStore(listenToAddress, readAddress);
  // An empty or unknown hash gives the first exhibit by title.
  const exhibit = exhibits.find(({ title }) => title === chosen) ?? exhibits[0];
  return (
    <div className={styles.kit}>
      <nav className={styles.list} aria-label="Widgets">
        {exhibits.map((other) => (
          <a
            key={other.title}
            ref={other === exhibit ? showInList : undefined}
            href={`#${other.title}`}
            aria-current={other === exhibit ? 'page' : undefined}
          >
            {other.title}
          </a>
        ))}
      </nav>
      {exhibit && (
        <main key={exhibit.title} className={styles.exhibit}>
          <h1>{exhibit.title}</h1>
          <exhibit.Show />
        </main>
      )}
      <GlobalDialogContainer />
      <ModalContainer />
    </div>
  );
}
