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
export function PageSectionPageLinkItem({ page, ...item }: PageSectionPageLinkItemProps) {
  return <PageSectionItem {...item} onTap={() => ApplicationActions.changePage(page)} />;
}
