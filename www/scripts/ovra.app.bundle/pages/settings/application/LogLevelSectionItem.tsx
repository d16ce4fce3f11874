/*
 * Lets the user pick one of four log levels, reading the current one from the logger once and
 * keeping a copy for display.
 */
import { useState } from 'react';
import { PageSectionSelectItem } from '../../../common/pageSections/PageSectionSelectItem';
import { Logger, LogLevel } from '../../../libs/Logger';

/** How much is logged. */
export function LogLevelSectionItem() {
  const [level, setLevel] = useState(() => Logger.getLevel()); // the logger announces no change
  return (
    <PageSectionSelectItem
      name={KZ._('Log Level')}
      options={[
        { key: LogLevel.DEBUG, display: KZ._('Debug') },
        { key: LogLevel.INFO, display: KZ._('Info') },
        { key: LogLevel.WARN, display: KZ._('Warn') },
        { key: LogLevel.ERROR, display: KZ._('Error') },
      ]}
      value={level}
      onChange={(chosen) => {
        // Both calls are needed: the first changes what is logged, the second redraws the row.
        Logger.setLevel(chosen);
        setLevel(chosen);
      }}
    />
  );
}
