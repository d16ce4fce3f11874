import type { IconName } from '../common/icons/iconNameMap';
import { type PageType, PageTypes } from '../libs/PageTypes';
import { type DrawerHeading, PageMap } from '../pages/PageMap';
import { Permission, type PermissionFlag } from '../types/Permission';

export type NavEntry = {
  page: PageType;
  /** Untranslated. */
  name: string;
  icon?: IconName;
  /** Without one, everybody sees the entry. */
  permissions?: PermissionFlag;
  /** Only a heading has them, and it opens no page. */
  children?: readonly NavEntry[];
};

const HEADINGS: readonly (NavEntry & { page: DrawerHeading })[] = [
  { page: PageTypes.liveviews, name: KZ.N_('Live Views'), permissions: Permission.live.base },
  { page: PageTypes.interactions, name: KZ.N_('Interactions'), permissions: Permission.live.base },
  { page: PageTypes.other, name: KZ.N_('Other') },
];

const listPagesUnder = (wanted?: DrawerHeading): NavEntry[] =>
  Object.entries(PageMap).flatMap(([page, { drawer }]) =>
    drawer && drawer.heading === wanted ? [{ ...drawer, page: page as PageType }] : [],
  );

/** All that the drawer can show: the pages without a heading, then each heading that the table of pages uses. */
export const NAV_STRUCTURE: readonly NavEntry[] = [
  ...listPagesUnder(),
  ...HEADINGS.map((heading) => ({ ...heading, children: listPagesUnder(heading.page) })).filter(
    ({ children }) => children.length > 0,
  ),
];
