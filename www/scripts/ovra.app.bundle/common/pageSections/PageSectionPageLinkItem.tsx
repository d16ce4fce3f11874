import type { ReactNode } from 'react';
import ApplicationActions from '../../actions/ApplicationActions';
import type { PageType } from '../../libs/PageTypes';
import { PageSectionItem, type SectionRowProps } from './PageSectionItem';

type PageSectionPageLinkItemProps = SectionRowProps & {
  page: PageType;
  /** A line that describes the page. */
  children?: ReactNode;
};

/** A row that leads to another page. */
export const PageSectionPageLinkItem = ({ page, ...item }: PageSectionPageLinkItemProps) => (
  <PageSectionItem {...item} onTap={() => ApplicationActions.changePage(page)} />
);
