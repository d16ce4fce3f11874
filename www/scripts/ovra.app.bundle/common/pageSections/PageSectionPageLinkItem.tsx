import ApplicationActions from '../../actions/ApplicationActions';
import type { PageType } from '../../libs/PageTypes';
import { PageSectionItem, type SectionRowProps } from './PageSectionItem';

type PageSectionPageLinkItemProps = SectionRowProps & { page: PageType };

/** A row that leads to another page. */
export const PageSectionPageLinkItem = ({ page, ...item }: PageSectionPageLinkItemProps) => (
  <PageSectionItem {...item} onTap={() => ApplicationActions.changePage(page)} />
);
