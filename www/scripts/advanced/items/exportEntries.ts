import { publish } from '../core/bus';
import type { ExportMarks } from '../core/records';
import { _ } from '../core/texts';
import type { MenuEntry } from '../kit/menu/entries';

type Marking = {
  readonly marks: ExportMarks;
  readonly isAllowed: boolean;
  /** Tells where the next mark would be by now: a search comes to rest a little after its menu has opened. */
  readonly readTime: () => Date | null;
  readonly texts: { readonly start: string; readonly end: string };
};

/** The entries of a menu that mark what is exported. Whoever begins after the end, or ends before the start, marks another stretch. */
export function exportEntries({ marks: { start, end }, isAllowed, readTime, texts }: Marking): MenuEntry[] {
  const time = readTime();
  const entry = (text: string, isPossible: boolean, onChoose: () => void): MenuEntry => ({
    text,
    disabled: !isAllowed || !isPossible,
    onChoose,
  });
  return [
    entry(texts.start, time !== null, () => {
      if (time && end && time > end) publish('setVideoExportEndTime', null);
      publish('setVideoExportStartTime', readTime());
    }),
    entry(texts.end, time !== null, () => {
      if (time && start && time < start) publish('setVideoExportStartTime', null);
      publish('setVideoExportEndTime', readTime());
    }),
    entry(_('Export and Download Video'), start !== null && end !== null, () =>
      publish('showVideoExportDialog'),
    ),
    entry(_('Clear Export Markers'), start !== null || end !== null, () => {
      publish('setVideoExportStartTime', null);
      publish('setVideoExportEndTime', null);
    }),
  ];
}
