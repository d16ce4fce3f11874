import { useEffect, useRef, useState } from 'react';
import ApplicationActions from '../../../actions/ApplicationActions';
import { PageSectionItem } from '../../../common/pageSections/PageSectionItem';
import { DeviceUtils } from '../../../libs/device/DeviceUtils';
import { BackupDialog } from './BackupDialog';
import { BackupErrorDialog } from './BackupErrorDialog';

/** Hands the whole configuration to the user as a file. A desktop browser has no place for such a file. */
export const BackupSectionItem = () => (DeviceUtils.isBrowser() ? null : <BackupItem />);

function BackupItem() {
  const [displayDialog, setDisplayDialog] = useState(false);
  const [problem, setProblem] = useState('');
  const isShown = useRef(false);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  /** The share sheet may fail long after the page was left. */
  const tell = (message: string) => {
    if (isShown.current) setProblem(message);
    else ApplicationActions.setSnackbar({ message });
  };
  const dismissProblem = () => {
    setProblem('');
    setDisplayDialog(false);
  };
  return (
    <>
      <PageSectionItem name={KZ.N_('Backup Configuration')} onTap={() => setDisplayDialog(true)}>
        {KZ._("Create a backup of the device's configuration.")}
      </PageSectionItem>
      <BackupDialog display={displayDialog} onDismiss={() => setDisplayDialog(false)} onError={tell} />
      <BackupErrorDialog problem={problem} onDismiss={dismissProblem} />
    </>
  );
}
