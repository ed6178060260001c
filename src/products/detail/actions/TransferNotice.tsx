import { useEffect, useEffectEvent } from 'react';
import { formatCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { useLocale } from '../../../ui/LocaleProvider';
import { DoneNotice } from '../../../ui/toasts';
import { useText } from '../../../ui/use-text';
import { translateProductDetailText } from '../model/detail-texts';

export interface DoneTransfer {
  quantity: number;
  from: string;
  to: string;
}

const shownForMs = 5_000;

/** What has just been carried from where to where. */
export function TransferNotice({ transfer, onOver }: { transfer: DoneTransfer; onOver: () => void }) {
  const { locale } = useLocale();
  const t = useText(translateProductDetailText);
  const reportOver = useEffectEvent(onOver);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next transfer is shown for its whole time
  useEffect(() => {
    const timer = window.setTimeout(reportOver, shownForMs);
    return () => window.clearTimeout(timer);
  }, [transfer]);
  return (
    <DoneNotice>
      {t('mobileProductDetail.transfer.success', {
        ...transfer,
        quantity: formatCount(transfer.quantity, locale, pieceUnitForms),
      })}
    </DoneNotice>
  );
}
