/*
 * Keeps a spoken log of the sent messages, separate from the rows, which may be filtered out or
 * gone. Messages without a target are skipped.
 */
import textStyles from '../../common/texts.module.css';
import { formatString } from '../../libs/UiUtils';
import { useStores } from '../../libs/useStores';
import VideoPushStore from '../../stores/VideoPushStore';
import { getVideoPushTargetKey } from '../../types/StoreUtils';
import { deliveryTexts } from './deliveryTexts';

/** Has a screen reader say how far each message has come, wherever its row is by then. */
export function DeliveryNews() {
  // The status is part of the key, so a change of status brings a new paragraph instead of altered
  // text, and a log announces additions.
  const news = useStores(() =>
    VideoPushStore.getMessages().flatMap(({ message: { target }, status, time }) =>
      target ? { key: [getVideoPushTargetKey(target), +time, status].join(), name: target.name, status } : [],
    ),
  );
  return (
    <div role="log" aria-label={KZ._('Status')} className={textStyles.spoken}>
      {news.map(({ key, name, status }) => (
        <p key={key}>{formatString(KZ._('{0}: {1}'), [name, KZ._(deliveryTexts[status])])}</p>
      ))}
    </div>
  );
}
