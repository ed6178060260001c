// The sheet in which goods are named aloud. It rises at the tap; what it needs for listening loads behind it.
import { type ComponentType, useEffect, useState } from 'react';
import { importOrReload } from '../../platform/reload-page';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { LoadingHeading, LoadingShimmer } from '../../ui/loading';
import { useText } from '../../ui/use-text';
import { translateVoiceEntryText } from '../voice-entry-texts';
import type { VoiceInputProps } from './use-voice-input';
import type { VoicePanelProps, VoiceSheetFrame } from './VoicePanel';

/**
 * Has the shape of the imported module, so the result of `import()` can be kept in state as it is.
 */
type PanelModule = { VoicePanel: ComponentType<VoicePanelProps> };

export interface VoiceSheetProps extends VoiceInputProps {
  onClose: () => void;
  loadPanel?: () => Promise<PanelModule>;
}

/**
 * A constant outside the component, so the default `loadPanel` stays the same between renders and
 * does not restart the loading effect.
 */
const importPanel = (): Promise<PanelModule> => importOrReload(() => import('./VoicePanel'));

/**
 * Closing has two steps: `onBeforeClose` sets `isClosing`, which tells the panel to stop
 * listening, and `onClose` is handed to the bottom sheet for the end.
 */
export function VoiceSheet({ onClose, loadPanel = importPanel, ...input }: VoiceSheetProps) {
  const t = useText(translateVoiceEntryText);
  // Written by the panel through `onFrameChange`. Until the panel is there, the sheet can be
  // closed and has no guidance.
  const [frame, setFrame] = useState<VoiceSheetFrame>({ isHeld: false, guidance: null });
  const [isClosing, setClosing] = useState(false);
  // Holds either a step of loading or the module itself, so `typeof loading === 'object'` is
  // enough to know that the panel can be rendered.
  const [loading, setLoading] = useState<'started' | 'failed' | PanelModule>('started');
  useEffect(() => {
    // Retrying sets `started` again, which reruns this effect; the settled states leave here.
    if (loading !== 'started') return;
    // Belongs to this run alone: after an unmount or a new `loadPanel`, a late answer is dropped.
    let isCurrent = true;
    loadPanel().then(
      (panel) => isCurrent && setLoading(panel),
      () => isCurrent && setLoading('failed'),
    );
    return () => {
      isCurrent = false;
    };
  }, [loading, loadPanel]);

  return (
    <BottomSheet
      title={t('salesVoice.sheet.title')}
      description={frame.guidance}
      fullScreen
      closeDisabled={frame.isHeld}
      onBeforeClose={() => setClosing(true)}
      onClose={onClose}
    >
      {loading === 'started' && (
        <div role="status" className="animate-fade-in-late pt-2">
          <LoadingHeading title={t('salesVoice.code.loading')} />
          <LoadingShimmer className="mt-3 h-16 rounded-field" />
        </div>
      )}
      {loading === 'failed' && (
        <div className="grid gap-3 pt-2">
          <Alert>{t('salesVoice.code.failed')}</Alert>
          <Button onClick={input.onChooseManually}>{t('salesVoice.action.chooseManually')}</Button>
          <Button look="secondary" onClick={() => setLoading('started')}>
            {t('salesVoice.action.retry')}
          </Button>
        </div>
      )}
      {typeof loading === 'object' && (
        <loading.VoicePanel {...input} isClosing={isClosing} onFrameChange={setFrame} />
      )}
    </BottomSheet>
  );
}
