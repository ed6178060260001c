import { Alert } from '../../ui/Alert';
import { Button } from '../../ui/Button';
import { useText } from '../../ui/use-text';
import { translateSalesText } from '../texts/sales-texts';

export interface CorrectionBannerProps {
  titleId: string;
  disabled: boolean;
  onCancel: () => void;
}

/** The draft replaces a finalized sale, which stands until the correction is saved. */
export function CorrectionBanner({ titleId, disabled, onCancel }: CorrectionBannerProps) {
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
        {t('sales.new.correction.banner.detail')}
      </Alert>
    </section>
  );
}
