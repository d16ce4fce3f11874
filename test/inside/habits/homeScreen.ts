import { type End, replace } from './replace';

/**
 * A page that was opened from the Home Screen of an iPhone saves no downloads. It has a share sheet, which opens only shortly after a tap:
 * here in the same task, as if all that is fetched took longer.
 * @param onShare is what the user does with the sheet; a page that has come over plain HTTP has none
 */
export const openFromHomeScreen = (onShare?: (files: readonly File[]) => Promise<void>) => (): End => {
  let isTapFresh = false;
  const noteTap = () => {
    isTapFresh = true;
    setTimeout(() => {
      isTapFresh = false;
    });
  };
  const share = async ({ files = [] }: ShareData) => {
    if (!isTapFresh) throw new DOMException('A tap is needed.', 'NotAllowedError');
    await onShare?.(files);
  };
  window.addEventListener('click', noteTap, true);
  const ends = [
    () => window.removeEventListener('click', noteTap, true),
    replace(navigator, 'standalone', { value: true }),
    replace(HTMLAnchorElement.prototype, 'click', { value() {} }),
  ];
  if (onShare) ends.push(replace(navigator, 'share', { value: share }));
  return () => {
    for (const end of ends) end();
  };
};
