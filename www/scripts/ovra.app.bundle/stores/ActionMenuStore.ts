import ActionMenuActions, { type DeletedItem, type SetItem } from '../actions/ActionMenuActions';
import { appFlux, StoreModel } from '../libs/appFlux';
import { type ActionMenuItemData, ActionMenuItemOrders } from '../types/ActionMenu';

type Items = readonly ActionMenuItemData[];

/** By panel group, each list in the order of its items. A group without items has no list. */
type State = { items: Readonly<Record<string, Items>> };

const orderOf = ({ order = 0 }: ActionMenuItemData) => order;

/** Above all reserved orders, and above all that the group has. */
const nextOrder = (items: Items) =>
  Math.max(ActionMenuItemOrders.maximumPreDefinedValue, ...items.map(orderOf)) + 1;

/** What can be done about what each panel group shows. */
class ActionMenuStoreModel extends StoreModel<State> {
  constructor() {
    super({ items: {} });
    this.bindListeners({
      onSetItem: ActionMenuActions.setItem,
      onDeleteItem: ActionMenuActions.deleteItem,
    });
  }

  onSetItem({ panelGroup, item }: SetItem) {
    const items = this.state.items[panelGroup] ?? [];
    item.order ??= nextOrder(items); // whoever made the item needs it to delete the item
    const others = items.filter(({ order }) => order !== item.order);
    const sorted = [...others, item].toSorted((one, other) => orderOf(one) - orderOf(other));
    this.setState({ items: { ...this.state.items, [panelGroup]: sorted } });
  }

  onDeleteItem({ panelGroup, order }: DeletedItem) {
    const { [panelGroup]: items = [], ...others } = this.state.items;
    const kept = items.filter((item) => item.order !== order);
    this.setState({ items: kept.length > 0 ? { ...others, [panelGroup]: kept } : others });
  }

  static getItems(panelGroup: string): Items | undefined {
    return ActionMenuStore.getState().items[panelGroup];
  }
}

const ActionMenuStore = appFlux.createStore(ActionMenuStoreModel, 'ActionMenuStore');
export default ActionMenuStore;
