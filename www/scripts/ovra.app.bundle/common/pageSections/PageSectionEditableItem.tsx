import { PageSectionItem, type PageSectionItemProps } from './PageSectionItem';

type PageSectionEditableItemProps = PageSectionItemProps & {
  /** While there is one, what stands under the name has the accent colour. */
  value?: string;
};

/** A row that shows a value and lets it be edited. */
export function PageSectionEditableItem({ value, ...item }: PageSectionEditableItemProps) {
  return <PageSectionItem {...item} />;
}
