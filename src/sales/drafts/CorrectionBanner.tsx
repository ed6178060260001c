import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface CorrectionBannerProps {
  titleId: string;
  isSourceVoided: boolean;
  disabled: boolean;
  onCancel: () => void;
}

/** The draft replaces a finalized sale, which stands until the correction is saved or somebody voids it. */
export function CorrectionBanner({ titleId, isSourceVoided, disabled, onCancel }: CorrectionBannerProps) {
  const t = useText(translateSalesText);
  return (
    <section aria-labelledby={titleId} className="px-4 pt-2 pb-1">
      <Alert
        tone="info"
        role="note"
        action={
          <Button look="secondary" compact disabled={disabled} onClick={onCancel}>
            {t('sales.new.correction.banner.action.cancel')}
          </Button>
        }
      >
        <h2 id={titleId} className="font-semibold">
          {t('sales.new.correction.banner.title')}
        </h2>
        {t(isSourceVoided ? 'sales.new.correction.banner.voided' : 'sales.new.correction.banner.detail')}
      </Alert>
    </section>
  );
}
