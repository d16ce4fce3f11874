import { useEffect } from 'react';
import { useStores } from '../../libs/useStores';
import ActionMenuStore from '../../stores/ActionMenuStore';
import ApplicationStore from '../../stores/ApplicationStore';
import { ActionMenu } from './ActionMenu';
import { ActionMenuItem } from './ActionMenuItem';
import { LivePanelActionMenuManager } from './LivePanelActionMenuManager';

type LiveActionMenuContainerProps = {
  panelGroup: string;
  /** Whether it stays while the application hides that of the live page. */
  isAlwaysShown?: boolean;
};

/** The corner menu of a panel group that shows live video. It stands in the corner of what it lies in. */
export function LiveActionMenuContainer({ panelGroup, isAlwaysShown = false }: LiveActionMenuContainerProps) {
  useEffect(() => {
    LivePanelActionMenuManager.registerPanelGroup(panelGroup);
    return () => LivePanelActionMenuManager.unregisterPanelGroup(panelGroup);
  }, [panelGroup]);
  const { items, display } = useStores(() => ({
    items: ActionMenuStore.getItems(panelGroup) ?? [],
    display: isAlwaysShown || !ApplicationStore.getActionMenuOverride(),
  }));

  return (
    <ActionMenu display={display}>
      {items.map((item) => (
        <ActionMenuItem key={item.id} {...item} />
      ))}
    </ActionMenu>
  );
}
