import { exitNativeApp } from '../../platform/native-shell';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { useShellText } from '../use-shell-text';

/** Only the phone's back button leads here. */
export function ExitSheet({ onClose }: { onClose: () => void }) {
  const text = useShellText();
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
