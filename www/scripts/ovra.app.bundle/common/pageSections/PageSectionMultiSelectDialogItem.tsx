import {
  PageSectionSelectDialogItem,
  type PageSectionSelectDialogItemProps,
} from './PageSectionSelectDialogItem';

/** An option in a dialog in which several can be chosen. */
export const PageSectionMultiSelectDialogItem = <Key extends string | number>(
  props: PageSectionSelectDialogItemProps<Key>,
) => <PageSectionSelectDialogItem {...props} role="checkbox" />;
