import { exitNativeApp } from '../../platform/native-shell';
import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useText } from '../../ui/use-text';

/** Only the phone's back button leads here. */
export function ExitSheet({ onClose }: { onClose: () => void }) {
  const text = useText(translateAppShellText);
  return (
    <BottomSheet
      compact
      title={text('appShell.exit.title')}
      description={text('appShell.exit.description')}
      descriptionMode="visible"
      onClose={onClose}
      footer={
        <>
          <Button look="secondary" onClick={onClose}>
            {text('appShell.exit.cancel')}
          </Button>
          <Button onClick={exitNativeApp}>{text('appShell.exit.confirm')}</Button>
        </>
      }
    >
      <p>{text('appShell.exit.detail')}</p>
    </BottomSheet>
  );
}
