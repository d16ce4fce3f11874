import { openUrlInSystemBrowser } from '../../libs/OvraUtils';
import { PageSectionItem } from './PageSectionItem';

type PageSectionUrlItemProps = {
  /** Translated or not. */
  name: string;
  url: string;
  className?: string;
};

/** A row that opens an address outside the application. */
export const PageSectionUrlItem = ({ url, ...item }: PageSectionUrlItemProps) => (
  <PageSectionItem {...item} onTap={() => openUrlInSystemBrowser(url)} />
);
