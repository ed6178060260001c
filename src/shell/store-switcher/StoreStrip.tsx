import { translateAppShellText } from '../../sync/status/app-shell-texts';
import { StoreIcon } from '../../ui/icons';
import { useText } from '../../ui/use-text';
import { HeaderStrip } from '../header/HeaderStrip';

interface StoreStripProps {
  storeLabel: string;
  /** Missing where there is nothing to choose. */
  onSwitch?: () => void;
}

export function StoreStrip({ storeLabel, onSwitch }: StoreStripProps) {
  const text = useText(translateAppShellText);
  return (
    <HeaderStrip
      icon={<StoreIcon className="size-4" />}
      action={
        onSwitch && {
          label: text('appShell.store.change'),
          accessibleName: text('appShell.store.currentAndSwitch', { store: storeLabel }),
          onPress: onSwitch,
        }
      }
    >
      {text('appShell.store.currentPrefix')} <span className="font-semibold">{storeLabel}</span>
    </HeaderStrip>
  );
}
