import { useEffect, useEffectEvent } from 'react';
import { translateShellText } from '../domain/text/shell-texts';
import { watchForFullStorage } from '../platform/full-storage';
import { posDatabase } from '../store/database';
import { giveUpRowPacks } from '../store/row-packs';
import { useToast } from '../ui/toasts';
import { useText } from '../ui/use-text';

const noticeMs = 12_000;

/** Whatever could not be stored, the screen that wanted to may not know why: the reason is told here for all of them. */
export function useFullStorageNotice(): void {
  const toast = useToast();
  const text = useText(translateShellText);
  const tell = useEffectEvent(() => {
    toast.error(text('storage.full.title'), {
      id: 'storage-full',
      description: text('storage.full.help'),
      durationMs: noticeMs,
    });
  });

  useEffect(() => {
    const end = new AbortController();
    const makeRoomOrTell = async () => (await giveUpRowPacks()) || tell();
    const watch = () => watchForFullStorage(posDatabase.backendDB(), makeRoomOrTell, end.signal);
    posDatabase.on('ready', watch, true);
    return () => {
      end.abort();
      posDatabase.on('ready').unsubscribe(watch);
    };
  }, []);
}
