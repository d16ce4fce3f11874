/*
 * Draws a tour's row and starts the tour in a panel group when it is tapped. The two lines of the
 * row come from one function that the filter uses too, so a text is found exactly where it can be
 * read.
 */
import type * as KZWEB2 from '../../../api-v2';
import TourActions from '../../actions/TourActions';
import { Icons } from '../../common/icons/Icons';
import { describeCounts } from '../../common/list/describeCounts';
import { ListIconPrimary } from '../../common/list/ListIcon';
import { ListItem } from '../../common/list/ListItem';
import { matchesText } from '../../common/list/listState';
import { useStores } from '../../libs/useStores';
import { nameOwner } from '../../stores/aggregators/placeOf';
import TourStore from '../../stores/TourStore';
import { showInPassing } from '../../utils/showOnLive';

type ToursListItemTourProps = {
  tour: KZWEB2.Tour;
  /** The panel group that a tap leads through the tour. */
  panelGroupId: string;
};

/** A tour. */
export const ToursListItemTour = ({ tour, panelGroupId }: ToursListItemTourProps) => (
  <ListItem
    left={<ListIconPrimary icon={Icons.liveTour} />}
    lines={useStores(() => describe(tour))}
    onTap={() => start(tour, panelGroupId)}
  />
);

/**
 * The tree is read at the time of the tap. Item id and owner keys are stored with the tour, since
 * its name alone doesn't tell it from one of the same name on another recorder.
 */
function start(tour: KZWEB2.Tour, id: string): void {
  showInPassing(() => {
    const tree = TourStore.getTree();
    const [itemId, ownerKeys] = [tree.getId(tour), tree.getOwnerKeys(tour)];
    TourActions.setTour({ id, tour, itemId, service: tour.service, ownerKeys });
  });
}

ToursListItemTour.summaryText = ({ items }: KZWEB2.Tour): string =>
  describeCounts({ count: items.length, one: KZ._('{0} view'), many: KZ._('{0} views') }) || KZ._('No items');

ToursListItemTour.containsText = ({ tour }: Pick<ToursListItemTourProps, 'tour'>, text: string): boolean =>
  matchesText(describe(tour), text);

/**
 * Name first, then owner and number of views, such as "Depot - 3 views". An empty owner is
 * filtered out, so that the line doesn't begin with the dash.
 */
const describe = (tour: KZWEB2.Tour): string[] => [
  tour.name,
  [nameOwner(tour, TourStore.getTree()), ToursListItemTour.summaryText(tour)].filter(Boolean).join(' - '),
];
