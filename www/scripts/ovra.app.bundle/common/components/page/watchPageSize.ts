import ApplicationActions from '../../../actions/ApplicationActions';
import { stateContainer } from '../../../stores/container';
import { setPageDimensions } from '../../../stores/container/common';

/**
 * Tells menus and layouts how large the content of the page is, now and after every change, until the returned
 * function is called.
 * @param getHeightOfCover what the tool bar covers of the content, in pixels, where it doesn't stand above it
 */
export function watchPageSize(content: HTMLElement, getHeightOfCover: () => number): () => void {
  const measure = () => {
    const { clientTop: top, clientLeft: left, clientWidth: width, clientHeight: height } = content;
    if (width === 0 || height === 0) return; // hidden, or not laid out yet
    // Without the room that the bar gives up. Else a nearly square area would be landscape with the bar above it and
    // portrait with the bar over it, and the bar would move to and fro.
    const isLandscape = width > height - getHeightOfCover();
    ApplicationActions.setIsLandscape.defer(isLandscape);
    stateContainer.dispatch(setPageDimensions({ top, left, width, height }));
  };

  let frame = 0;
  const observer = new ResizeObserver(() => {
    cancelAnimationFrame(frame);
    frame = requestAnimationFrame(measure);
  });
  measure();
  observer.observe(content);
  return () => {
    observer.disconnect();
    cancelAnimationFrame(frame);
  };
}
