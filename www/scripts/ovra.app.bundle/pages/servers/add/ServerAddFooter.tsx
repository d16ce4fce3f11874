import { useSyncExternalStore } from 'react';
import mark from '../../../../../images/mark.svg';
import { isAndroid, isBrowser, isiOS } from '../../../libs/device/device';
import { OemContent } from '../../../libs/OemContent';
import styles from './ServerAddFooter.module.css';

/** By the screen, since a keyboard makes the window wider than high. On iOS it doesn't, and the screen never turns. */
function isLandscape(): boolean {
  if (isiOS()) return window.innerWidth > window.innerHeight;
  return (isBrowser() || isAndroid()) && window.screen.width > window.screen.height;
}

function listenToTurns(onTurn: () => void): () => void {
  window.addEventListener('resize', onTurn);
  return () => window.removeEventListener('resize', onTurn);
}

/** The mark and the name of the product, where there is room for them. */
export function ServerAddFooter() {
  if (useSyncExternalStore(listenToTurns, isLandscape)) return null;
  return (
    <footer className={styles.footer}>
      <img src={mark} alt="" width={36} height={36} draggable={false} />
      {OemContent.productName}
    </footer>
  );
}
