/*
 * Draws one row of the license list and makes a tap on it choose that license. The filter check
 * sits on the component, so that the list can ask it without drawing.
 */
import ApplicationActions from '../../actions/ApplicationActions';
import LicensesPageActions from '../../actions/LicensesPageActions';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import type { LicenseItem } from '../../libs/LicenseItem';
import { PageTypes } from '../../libs/PageTypes';

export type LicensesListItemProps = {
  license: LicenseItem;
  /** Its text stands beside the list. */
  selected?: boolean;
};

/** The libraries under one licence text. A tap shows it. */
export function LicensesListItem({ license, selected }: LicensesListItemProps) {
  const open = () => {
    // The target is set before the page changes, so that the license page opens with it.
    LicensesPageActions.setTargetLicense(license);
    ApplicationActions.changePage(PageTypes.license);
  };
  return <ListItem lines={[license.names]} selected={selected} onTap={open} />;
}

// Searches the same joined names that the row shows, so even 'ALPHA, ' finds 'Alpha, x'.
LicensesListItem.containsText = (
  { license }: Pick<LicensesListItemProps, 'license'>,
  text: string,
): boolean => matchesText([license.names], text);
