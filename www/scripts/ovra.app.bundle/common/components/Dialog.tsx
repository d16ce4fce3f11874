import { type ReactNode, useId, useRef } from 'react';
import { classNames } from '../../libs/classNames';
import { Portal } from '../../modals/Portal';
import { useLayer } from '../../modals/useLayer';
import { useVisibleArea } from '../../modals/useVisibleArea';
import textStyles from '../texts.module.css';
import styles from './Dialog.module.css';
import { Scrollbars } from './Scrollbars';

export type DialogProps = {
  title?: ReactNode;
  children?: ReactNode;
  /** Draws the row of buttons below the body. It is given everything that the dialog was given. */
  buttons?: (props: DialogProps) => ReactNode;
  isOpen?: boolean;
  /** The user wants to close the dialog. It stays until its owner removes it. */
  onRequestClose?: () => void;
  className?: string;
};

/** A box in front of the page. Its body scrolls where the window is too small for it. */
export const Dialog = (props: DialogProps) =>
  (props.isOpen ?? true) && (
    <Portal>
      <OpenDialog {...props} />
    </Portal>
  );

/** What the arrow keys are to steer at once: a slider, or the chosen one of several options. */
const findSteered = (dialog: HTMLElement) =>
  dialog.querySelector<HTMLElement>('[role="slider"], [role="radio"][aria-checked="true"]');

function OpenDialog(props: DialogProps) {
  const { title, children, buttons, onRequestClose, className } = props;
  const veil = useRef<HTMLDivElement>(null);
  const box = useRef<HTMLDivElement>(null);
  const isPressedOutside = useRef(false);
  const [titleId, contentId] = [useId(), useId()];
  const isMessage = typeof children === 'string';
  useLayer(box, { onRequestClose, findFirst: findSteered });
  useVisibleArea(veil);

  return (
    // biome-ignore lint/a11y: people at a keyboard close the dialog with Escape
    <div
      ref={veil}
      className={styles.veil}
      onPointerDown={({ target }) => {
        isPressedOutside.current = target === veil.current;
      }}
      // A click that began in the box, as when a text is marked, or before there was a dialog, is not meant.
      onClick={({ target }) => target === veil.current && isPressedOutside.current && onRequestClose?.()}
    >
      <div
        ref={box}
        role="dialog"
        data-layer
        aria-label="dialogArea"
        // A message is read out at once, and is the name of a dialog without a title. A form, a list or a calendar,
        // people walk through.
        aria-labelledby={title ? titleId : isMessage ? contentId : undefined}
        aria-describedby={title && isMessage ? contentId : undefined}
        tabIndex={-1}
        className={classNames(styles.dialog, className)}
      >
        {title && (
          <h2 id={titleId} className={classNames(textStyles.threeLines, styles.title)}>
            {title}
          </h2>
        )}
        <Scrollbars autoHeight className={styles.body}>
          <div
            id={contentId}
            className={classNames(styles.content, isMessage && textStyles.aligned)}
            data-first={!title || undefined}
            data-last={!buttons || undefined}
            data-message={isMessage || undefined}
          >
            {children}
          </div>
        </Scrollbars>
        {buttons && (
          // Whoever presses one too early goes on typing. All others close the dialog, and the keyboard with it.
          <div className={styles.buttons} data-keeps-keyboard>
            {buttons(props)}
          </div>
        )}
      </div>
    </div>
  );
}
