import { openUrlInSystemBrowser } from '../../libs/connection/OvraUtils';
import { PageSectionItem, type SectionRowProps } from './PageSectionItem';

type PageSectionUrlItemProps = SectionRowProps & { url: string };

/** A row that opens an address outside the application. */
export const PageSectionUrlItem = ({ url, ...item }: PageSectionUrlItemProps) => (
  <PageSectionItem {...item} onTap={() => openUrlInSystemBrowser(url)} />
);
