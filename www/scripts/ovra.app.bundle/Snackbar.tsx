import ApplicationActions from './actions/ApplicationActions';
import { TextButton } from './common/buttons/TextButton';
import { Transition } from './common/components/Transition';
import textStyles from './common/texts.module.css';
import { classNames } from './libs/classNames';
import { UxConstants } from './libs/UxConstants';
import { useStores } from './libs/useStores';
import { useTimeout } from './libs/useTimeout';
import styles from './Snackbar.module.css';
import ApplicationStore from './stores/ApplicationStore';

/** Shows the short messages at the bottom of the screen, one after another. The application has one. */
export function Snackbar() {
  const snackbar = useStores(ApplicationStore.getActiveSnackbar);
  useTimeout(snackbar, snackbar?.timeout, ({ id, timeoutCallback }) => end(id, timeoutCallback));

  return (
    // Always there: screen readers only speak of changes in a region that they know already.
    <div ref={tellHeight} className={styles.layer} aria-live="polite" data-beside-layers>
      <Transition className={styles.bar} leaveTime={UxConstants.animation.medium}>
        {snackbar && (
          <>
            {/* The same words once more are news, too. */}
            <p key={snackbar.id} className={classNames(textStyles.sixLines, styles.message)}>
              {snackbar.message}
            </p>
            {snackbar.button?.text ? (
              <TextButton className={styles.button} onTap={() => end(snackbar.id, snackbar.button?.callback)}>
                {snackbar.button.text}
              </TextButton>
            ) : null}
          </>
        )}
      </Transition>
    </div>
  );
}

/** What floats over the lower edge of a page rises by as much. */
function tellHeight(layer: HTMLElement | null) {
  if (!layer) return;
  const { style } = document.documentElement;
  const sizes = new ResizeObserver(() => {
    style.setProperty('--snackbar-height', `${layer.offsetHeight}px`);
  });
  sizes.observe(layer);
  return () => {
    sizes.disconnect();
    style.removeProperty('--snackbar-height');
  };
}

function end(id: string, callback?: () => void): void {
  if (ApplicationStore.getActiveSnackbar()?.id !== id) return;
  try {
    callback?.();
  } finally {
    ApplicationActions.deleteSnackbar(id); // or one that fails would hold up all messages after it
  }
}
