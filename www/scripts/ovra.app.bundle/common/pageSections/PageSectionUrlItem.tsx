import type { ReactNode } from 'react';
import { openInSystemBrowser } from '../../libs/device/UrlUtils';
import { PageSectionItem, type SectionRowProps } from './PageSectionItem';

type PageSectionUrlItemProps = SectionRowProps & {
  /** Without one, the row is disabled. */
  url: string;
  /** A line that describes what is there. */
  children?: ReactNode;
};

/** A row that opens an address outside the application. */
export const PageSectionUrlItem = ({ url, ...item }: PageSectionUrlItemProps) => (
  <PageSectionItem disabled={!url} {...item} onTap={() => openInSystemBrowser(url)} />
);
