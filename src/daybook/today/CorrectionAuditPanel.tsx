// Tells on a corrected sale what was changed, by whom, and that the sale before it is kept.
import { keepDigitGroupsTogether } from '../../domain/format/money';
import { Badge } from '../../ui/Badge';
import { ArrowRightIcon } from '../../ui/icons';
import { classNames } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import type { CorrectionAudit, CorrectionEdit } from './correction-audit';
import { translateTodayText } from './today-texts';

export function CorrectionAuditPanel({ audit }: { audit: CorrectionAudit }) {
  const t = useText(translateTodayText);
  const { edits, totalChanges, sourceTimeLabel, sourceFinalizerLabel } = audit;
  return (
    <section aria-label={t('today.correction.aria')} className="divide-y divide-line">
      <div className="flex flex-wrap items-start justify-between gap-x-3 py-2">
        <div className="min-w-0 flex-[1_1_8rem]">
          <h4 className="font-semibold">{t('today.correction.heading')}</h4>
          <p className="text-small text-ink-muted">
            {t('today.correction.correctedMeta', {
              who: audit.correctedByLabel,
              time: audit.correctedAtLabel,
            })}
          </p>
        </div>
        <Badge>{audit.editCountLabel}</Badge>
      </div>
      {edits.length > 0 ? (
        <ul className="divide-y divide-line">
          {edits.map((edit) => (
            <CorrectionEditRow key={edit.id} edit={edit} />
          ))}
        </ul>
      ) : (
        <p className="py-2 text-small text-ink-muted">{t('today.correction.noChanges')}</p>
      )}
      {totalChanges.length > 0 && (
        <div className="flex flex-wrap gap-x-4 py-2 text-small">
          {totalChanges.map(({ id, label, beforeLabel, afterLabel }) => (
            <span key={id}>
              {label} <BeforeAfterValue before={beforeLabel} after={afterLabel} />
            </span>
          ))}
        </div>
      )}
      <p className="py-2 text-small text-ink-muted">
        {sourceFinalizerLabel === null
          ? t('today.correction.source', { time: sourceTimeLabel })
          : t('today.correction.sourceWithAuthor', { time: sourceTimeLabel, who: sourceFinalizerLabel })}
      </p>
    </section>
  );
}

const marks = {
  'item-added': { sign: '+', tone: 'text-success', spoken: 'today.correction.item.added' },
  'item-removed': { sign: '−', tone: 'text-danger', spoken: 'today.correction.item.removed' },
  'item-changed': null,
  field: null,
} as const;

function CorrectionEditRow({ edit }: { edit: CorrectionEdit }) {
  const t = useText(translateTodayText);
  const mark = marks[edit.kind];
  return (
    <li className="py-2">
      <div className="font-medium">
        {mark && (
          <>
            <span aria-hidden="true" className={classNames('font-semibold', mark.tone)}>
              {mark.sign}{' '}
            </span>
            <span className="sr-only">{t(mark.spoken)}: </span>
          </>
        )}
        {edit.label}
      </div>
      <div className="flex flex-wrap items-baseline justify-between gap-x-3 text-small">
        <BeforeAfterValue before={edit.beforeLabel} after={edit.afterLabel} />
        <span className="ml-auto text-right">
          <BeforeAfterValue before={edit.beforeTotalLabel} after={edit.afterTotalLabel} emphasis="soft" />
        </span>
      </div>
    </li>
  );
}

interface BeforeAfterValueProps {
  before: string | null;
  after: string | null;
  emphasis?: 'strong' | 'soft';
}

/** One side alone was added or taken away. */
function BeforeAfterValue({ before, after, emphasis = 'strong' }: BeforeAfterValueProps) {
  const t = useText(translateTodayText);
  const weight = emphasis === 'strong' ? 'font-semibold' : 'font-medium';
  if (before === null)
    return (
      after !== null && (
        <ins className={classNames('text-success no-underline', weight)}>
          {keepDigitGroupsTogether(after)}
        </ins>
      )
    );
  if (after === null) return <del className="text-danger">{keepDigitGroupsTogether(before)}</del>;
  return (
    <span>
      <span className="sr-only">{t('today.correction.before')}: </span>
      <span className="text-ink-muted">{keepDigitGroupsTogether(before)}</span>
      <span aria-hidden="true" className="text-ink-muted">
        {' '}
        <ArrowRightIcon />{' '}
      </span>
      <span className="sr-only">, {t('today.correction.after')}: </span>
      <span className={weight}>{keepDigitGroupsTogether(after)}</span>
    </span>
  );
}
