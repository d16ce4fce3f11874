import { type CSSProperties, type ReactNode, useId, useRef } from 'react';
import { classNames } from '../../../libs/classNames';
import { useLayer } from '../../../modals/useLayer';
import textStyles from '../../texts.module.css';
import { Scrollbars } from '../Scrollbars';
import styles from './Menu.module.css';
import panelStyles from './panel.module.css';
import { useOutsideClick } from './useOutsideClick';
import { findFirstRow, walkRows } from './walkRows';

export type MenuProps = {
  title?: ReactNode;
  /** What a screen reader calls a menu without a title. */
  label?: string;
  style?: CSSProperties;
  /** The user wants to close the menu. It stays until its owner removes it. */
  onRequestClose?: () => void;
  children?: ReactNode;
  /** "listbox" where the rows are options, one of which is chosen. */
  role?: 'menu' | 'listbox';
  className?: string;
};

/** The panel of a menu that is tied to the element which opens it. */
export function Menu({ title, label, style, onRequestClose, children, role = 'menu', className }: MenuProps) {
  const panel = useRef<HTMLDivElement>(null);
  const titleId = useId();
  useLayer(panel, { onRequestClose, findFirst: findFirstRow });
  useOutsideClick(panel, onRequestClose);

  return (
    <div
      ref={panel}
      className={classNames(panelStyles.panel, styles.menu, className)}
      style={style}
      tabIndex={-1}
    >
      {title && (
        <div id={titleId} className={classNames(textStyles.oneLine, styles.title)}>
          {title}
        </div>
      )}
      <Scrollbars autoHeight className={styles.rows}>
        {/* biome-ignore lint/a11y: the rows are what is operated */}
        <div
          role={role}
          aria-label={label}
          aria-labelledby={title ? titleId : undefined}
          onClick={onRequestClose}
          onKeyDown={(event) => walkRows(event, onRequestClose)}
        >
          {children}
        </div>
      </Scrollbars>
    </div>
  );
}
