import { measureText } from '@brinmoor/renderer/measureText';
import { useLayoutEffect, useRef } from 'react';
import { markAbove } from '../libs/markAbove';
import { useStores } from '../libs/useStores';
import {
  Content,
  colorToCss,
  FontColor,
  generateFontStyle,
  type OsdFont,
  type OsdSettings,
} from '../libs/video/OSD';
import panelStyles from '../panels/Panel.module.css';
import { generateFormatters } from '../stores/aggregators/generateFormatters';
import { findTellingPlace } from '../stores/aggregators/placeOf';
import FrameStore from '../stores/FrameStore';
import { type Camera, recorderCameraOf } from '../types/Camera';
import styles from './OSD.module.css';

const standBelow = markAbove('data-name-below', (name) => name.closest(`.${panelStyles.panel}`));

type OSDProps = { id: string; camera: Camera; slot: number; osd: OsdSettings };

/** The camera list says nothing of the font. Until the recorder has been asked, the text looks like any on video. */
const PLAIN_FONT: OsdFont = {
  name: 'Helvetica',
  size: 9,
  color: FontColor.white,
  style: 'normal',
  weight: 'normal',
  family: 'swiss',
};

/**
 * One line of text at the upper or lower edge of a panel, with the time of the panel's last frame. The clock is written
 * past React, when it has something new to say. The style sheet sees to it that the line fits the panel, whatever the
 * panel's width becomes; where it can't, the name is the last to give way.
 */
export function OSD({ id, camera, slot, osd }: OSDProps) {
  const lineRef = useRef<HTMLParagraphElement>(null);
  const clockRef = useRef<HTMLSpanElement>(null);
  const { position, content, lastUpdated } = osd;
  const font = lastUpdated ? osd.font : PLAIN_FONT;
  const fontFamily = generateFontStyle(font.name, font.family);
  const { style: fontStyle, weight: fontWeight } = font;
  const name = content.includes(Content.name) ? camera.name : '';
  const source = recorderCameraOf(camera);
  const place = useStores(() => (source && name ? findTellingPlace(source) : []));

  useLayoutEffect(() => {
    const formatters = generateFormatters(content, id);
    const items = CLOCK_ITEMS.filter((item) => content.includes(item));
    let shownSecond: number | undefined = -1; // nothing is written yet
    let fittedLength = -1;

    const write = () => {
      const time = FrameStore.getFrameTimeForSlot(id, slot);
      const second = time && Math.floor(time.getTime() / 1000);
      if (second === shownSecond) return;
      shownSecond = second;
      const texts = items.map((item) => formatters[item](camera, time)).filter((text) => text !== '');
      const clock = (name ? ['', ...texts, ...place.map((part) => `- ${part}`)] : texts).join(' ');
      if (clockRef.current) clockRef.current.textContent = clock;

      const line = name + clock;
      if (line.length === fittedLength) return;
      fittedLength = line.length;
      const width = measureText(line, { style: fontStyle, weight: fontWeight, family: fontFamily });
      lineRef.current?.style.setProperty('--text-width', `${width}`);
    };
    write();
    return FrameStore.listenToSlot(id, slot, write);
  }, [id, slot, camera, name, place, content, fontFamily, fontStyle, fontWeight]);

  return (
    <p
      ref={lineRef}
      className={styles.line}
      data-position={position}
      data-dark={isDark(font.color) || undefined}
      style={{
        color: colorToCss(font.color),
        fontFamily,
        fontSize: `clamp(8px, var(--fitting-size), ${font.size}pt)`,
        fontStyle,
        fontWeight,
      }}
    >
      <span ref={position.startsWith('bottom') ? standBelow : undefined} className={styles.name}>
        {name}
      </span>
      <span ref={clockRef} className={styles.clock} />
    </p>
  );
}

/** Whether a colour, red, green and blue packed as 0xRRGGBB, would be lost on black. Green is the brightest of them. */
const isDark = (color: number): boolean =>
  0.3 * (color >> 16) + 0.6 * ((color >> 8) & 0xff) + 0.1 * (color & 0xff) < 80;

const CLOCK_ITEMS = [Content.date, Content.time, Content.timezone] as const;
