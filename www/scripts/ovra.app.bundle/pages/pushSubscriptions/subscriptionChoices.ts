import { ListItems, type ListOption } from '../../libs/ListTypes';

/** Narrows a list to what the user has ticked, be it confirmed or not. */
export const SUBSCRIBED = { key: 'subscribed', display: KZ.N_('Subscribed') } as const satisfies ListOption;

/** The entries that the selection menus of both pages have. */
export const SUBSCRIPTION_CHOICES: readonly ListOption[] = [ListItems.all, SUBSCRIBED];
