import { Icons } from '../../common/icons/Icons';
import type { IconName } from '../../common/icons/iconNameMap';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import textStyles from '../../common/texts.module.css';
import { classNames } from '../../libs/classNames';
import styles from './EventRow.module.css';

export type EventRowProps = {
  icon: IconName;
  lines: readonly string[];
  /** Red: something is missing. */
  isError?: boolean;
};

/** One thing that is known of an event. This is the only place where a long text can be read to its end. */
export const EventRow = ({ icon, lines, isError }: EventRowProps) => (
  <ListItem
    className={classNames(isError && styles.error)}
    left={<ListIconPrimary icon={Icons[icon]} alarmed={isError} />}
    lines={lines.map((line, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: a line has nothing but its place.
      <span key={index} className={classNames(textStyles.sixLines, styles.line)}>
        {line}
      </span>
    ))}
  />
);
