import ApplicationActions from '../../actions/ApplicationActions';
import type { PageType } from '../../libs/PageTypes';
import { PageSectionItem } from './PageSectionItem';

type PageSectionPageLinkItemProps = {
  /** Translated or not. */
  name: string;
  page: PageType;
  disabled?: boolean;
  className?: string;
};

/** A row that leads to another page. */
export const PageSectionPageLinkItem = ({ page, ...item }: PageSectionPageLinkItemProps) => (
  <PageSectionItem {...item} onTap={() => ApplicationActions.changePage(page)} />
);
