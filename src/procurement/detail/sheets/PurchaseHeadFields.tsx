import { useId, useState } from 'react';
import { formatDayKey } from '../../../domain/format/dates';
import type { PurchaseMode } from '../../../domain/records/procurement';
import { Band } from '../../../ui/Band';
import { Choice } from '../../../ui/Choice';
import { FieldFrame } from '../../../ui/FieldFrame';
import { useLocale } from '../../../ui/LocaleProvider';
import { SelectField } from '../../../ui/SelectField';
import { useText } from '../../../ui/use-text';
import { BookedDayField } from '../../ui/BookedDayField';
import { purchaseModeLabel, supplierNameOf } from '../../ui/labels';
import { NoteField } from '../../ui/NoteField';
import { translatePurchaseDetailText } from '../model/purchase-detail-texts';
import type { PurchaseEditDraft } from './purchase-edit';
import { RefusedChanges } from './RefusedChanges';

const modes: readonly PurchaseMode[] = ['operational', 'historical'];

interface PurchaseHeadFieldsProps {
  draft: PurchaseEditDraft;
  supplierOptions: readonly { value: string; label: string }[];
  onChange: (changes: Partial<PurchaseEditDraft>) => void;
}

export function PurchaseHeadFields({ draft, supplierOptions, onChange }: PurchaseHeadFieldsProps) {
  const { isHeadLocked: isLocked } = draft;
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  const [openedDayKey] = useState(draft.orderedDayKey);
  const modeId = useId();
  const modeTitle = t('mobilePurchaseDetail.edit.mode');
  return (
    <Band className="grid gap-3 px-4 pb-4">
      {isLocked && <RefusedHeadChanges draft={draft} supplierOptions={supplierOptions} />}
      <SelectField
        label={t('mobilePurchaseDetail.edit.supplier')}
        options={supplierOptions}
        value={draft.supplierId}
        disabled={isLocked}
        onChange={(supplierId) => onChange({ supplierId })}
      />
      <FieldFrame id={modeId} label={modeTitle}>
        {isLocked ? (
          <>
            <p className="font-semibold">{purchaseModeLabel(draft.mode, locale)}</p>
            <p className="text-small text-ink-muted">{t(`mobilePurchaseDetail.edit.${draft.mode}Locked`)}</p>
          </>
        ) : (
          <Choice
            label={modeTitle}
            options={modes.map((value) => ({ value, label: purchaseModeLabel(value, locale) }))}
            value={draft.mode}
            onChange={(mode) => onChange({ mode })}
          />
        )}
      </FieldFrame>
      <BookedDayField
        label={t('mobilePurchaseDetail.edit.orderDate')}
        value={draft.orderedDayKey}
        standingDayKey={openedDayKey}
        disabled={isLocked}
        onChange={(orderedDayKey) => onChange({ orderedDayKey })}
      />
      <NoteField value={draft.note} onText={(note) => onChange({ note })} />
    </Band>
  );
}

function RefusedHeadChanges({
  draft,
  supplierOptions,
}: Pick<PurchaseHeadFieldsProps, 'draft' | 'supplierOptions'>) {
  const { locale } = useLocale();
  const t = useText(translatePurchaseDetailText);
  if (!draft.refusedHead) return null;
  const { supplierId, mode, orderedDayKey } = draft.refusedHead;
  const supplier = supplierOptions.find(({ value }) => value === supplierId);
  const changes = [
    supplierId !== draft.supplierId &&
      `${t('mobilePurchaseDetail.edit.supplier')}: ${supplier?.label ?? supplierNameOf(null, locale)}`,
    mode !== draft.mode && `${t('mobilePurchaseDetail.edit.mode')}: ${purchaseModeLabel(mode, locale)}`,
    orderedDayKey !== draft.orderedDayKey &&
      `${t('mobilePurchaseDetail.edit.orderDate')}: ${formatDayKey(orderedDayKey, locale)}`,
  ];
  return <RefusedChanges changes={changes.filter((change) => change !== false)} />;
}
