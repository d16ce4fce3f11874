/** What every row of the menu has. */
export type ItemProps = {
  /** Called after the row's own actions: its menu closes with it. */
  onTap?: () => void;
};

/** What a row has that acts on a panel group. */
export type GroupItemProps = ItemProps & { groupId: string };
