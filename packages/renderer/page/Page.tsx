/*
 * Puts the bar of choices above the video and gives the players below their engines and their way
 * to pick a source. The bar stays even when the cameras could not be found, so another choice can
 * still be made.
 */
import { PLAYBACK_ENGINES, RendererContextWrapper } from '../index';
import { Choices } from './Choices';
import type { Site } from './findCameras';
import { LiveVideo } from './LiveVideo';
import styles from './Page.module.css';
import { RecordedVideo } from './RecordedVideo';
import type { Options } from './readOptions';

type PageProps = { options: Options; site: Site | Error; logger?: Console };

export const Page = ({ options, site, logger }: PageProps) => (
  <div className={styles.page}>
    <Choices options={options} />
    <RendererContextWrapper
      playbackEngines={PLAYBACK_ENGINES}
      onSelectSource={([best]) => best}
      logger={logger}
    >
      {showVideo(options, site)}
    </RendererContextWrapper>
  </div>
);

/**
 * The error has to be ruled out first, as both kinds of video need a real site. After that, a
 * range alone decides between recorded and live.
 */
function showVideo(options: Options, site: Site | Error) {
  if (site instanceof Error) return <p className={styles.message}>{site.message}</p>;
  if (options.range) return <RecordedVideo options={options} range={options.range} site={site} />;
  return <LiveVideo options={options} site={site} />;
}
