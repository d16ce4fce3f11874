import * as KZWEB2 from '../../api-v2';

/** The building that is drawn for a group. */
export const GroupIconTypes = KZWEB2.groupIconTypes;

/** What an item of a group is. */
export const GroupItemTypes = KZWEB2.groupItemTypes;
