import { type ReactElement, useEffect, useId } from 'react';
import ApplicationActions from '../actions/ApplicationActions';
import { Button } from '../common/buttons/Button';
import { HammerTapWrapper } from '../common/gestures/HammerTapWrapper';
import { Icon } from '../common/icons/Icon';
import { Icons } from '../common/icons/Icons';
import type { IconName } from '../common/icons/iconNameMap';
import { isiOS } from '../libs/device/device';
import type { PageType } from '../libs/PageTypes';
import { useStores } from '../libs/useStores';
import ApplicationStore from '../stores/ApplicationStore';
import styles from './NavigationDrawerItem.module.css';

type NavigationDrawerItemProps = {
  id: PageType;
  /** Translated. */
  name: string;
  icon?: IconName;
  /** Whether this is the entry of the current page. */
  active?: boolean;
  onTap: () => void;
  /** The items under a heading. A list, also an empty one, makes this item a heading. */
  children?: readonly ReactElement[];
};

/** One row of the drawer, with the rows that stand under it. */
export function NavigationDrawerItem({ id, name, icon, active, onTap, children }: NavigationDrawerItemProps) {
  const labelId = useId();
  const isExpanded = useExpanded(id, Boolean(children?.length));
  const content = (
    <>
      <span className={styles.iconCell}>{icon && <Icon icon={Icons[icon]} />}</span>
      <span id={labelId} className={styles.name}>
        {name}
      </span>
    </>
  );

  return (
    <li>
      {children ? (
        <HammerTapWrapper onTap={onTap}>
          <div className={styles.heading}>{content}</div>
        </HammerTapWrapper>
      ) : (
        <Button
          className={styles.link}
          aria-current={active ? 'page' : undefined}
          disableAction={isiOS()}
          onTap={onTap}
        >
          {content}
        </Button>
      )}
      {isExpanded && <ul aria-labelledby={labelId}>{children}</ul>}
    </li>
  );
}

/** A heading opens with its first child, which may come with a log-in long after the drawer. */
function useExpanded(id: PageType, hasChildren: boolean): boolean {
  const expanded = useStores(() => ApplicationStore.getNavigationDrawerItemExpand(id));
  useEffect(() => {
    if (expanded === undefined || (hasChildren && !expanded)) {
      ApplicationActions.setNavigationDrawerItemExpand.defer({ id, expand: hasChildren });
    }
  }, [id, expanded, hasChildren]);
  return hasChildren && expanded === true;
}
