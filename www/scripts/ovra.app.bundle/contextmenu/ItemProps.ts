/** What every row of the menu has. */
export type ItemProps = {
  /** Called for every tap on the row, beside its own actions: the menu closes. */
  onTap?: () => void;
};

/** What a row has that acts on a panel group. */
export type GroupItemProps = ItemProps & { groupId: string };
