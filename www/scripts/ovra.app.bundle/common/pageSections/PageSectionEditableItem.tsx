import { classNames } from '../../libs/classNames';
import textStyles from '../texts.module.css';
import styles from './PageSectionEditableItem.module.css';
import { PageSectionItem, type PageSectionItemProps } from './PageSectionItem';

type PageSectionEditableItemProps = PageSectionItemProps & {
  /** While there is one, what stands under the name has the accent colour: a tap changes it. */
  value?: string;
};

/** A row that shows a value and lets it be edited. */
export const PageSectionEditableItem = ({ value, children, ...item }: PageSectionEditableItemProps) => (
  <PageSectionItem {...item}>
    <div
      className={classNames(textStyles.threeLines, styles.value)}
      data-editable={Boolean(value && !item.disabled) || undefined}
    >
      {children}
    </div>
  </PageSectionItem>
);
