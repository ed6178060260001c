// What is done to a product's card once in its life: a duplicate taken in, the whole product taken away.
import { Alert } from '../../../ui/Alert';
import { Button } from '../../../ui/Button';
import { Disclosure } from '../../../ui/Disclosure';
import { ButtonRow } from '../../../ui/ListRow';
import { showWhole } from '../../../ui/show-whole';
import { classNames } from '../../../ui/styles';
import { useText } from '../../../ui/use-text';
import type { DuplicateMerge } from '../actions/use-duplicate-merge';
import { translateProductDetailText } from '../model/detail-texts';

/**
 * The card keeps no state of its own for either job: what is chosen, running or failed comes in
 * through these props.
 */
interface ManagementCardProps {
  /**
   * Spread whole into MergePanel, so the fields of DuplicateMerge are that panel's props.
   */
  merge: DuplicateMerge;
  /** Absent where products can't be taken away. */
  removal?: RemovalPanelProps | undefined;
}

/**
 * The merge panel is drawn in either case. Without `removal` both the badge and the lower panel
 * drop out; with it, canDelete chooses the badge's words.
 */
export function ManagementCard({ merge, removal }: ManagementCardProps) {
  const t = useText(translateProductDetailText);
  return (
    <Disclosure
      title={t('mobileProductDetail.management.title')}
      badge={
        removal &&
        t(`mobileProductDetail.management.badge.${removal.canDelete ? 'deleteAllowed' : 'archiveOnly'}`)
      }
      headingLevel={2}
      padded
    >
      <MergePanel {...merge} />
      {removal && <RemovalPanel {...removal} />}
    </Disclosure>
  );
}

/**
 * The disabled states keep the order of steps: first openPicker, then merge, which stays disabled
 * while targetLabel is null. Loading blocks both buttons. A running merge also blocks the picker,
 * so the target can't be changed here halfway, and the merge button shows its progress text
 * through `busy`.
 */
function MergePanel({ targetLabel, isLoading, isMerging, errorText, openPicker, merge }: DuplicateMerge) {
  const t = useText(translateProductDetailText);
  // Only null means that no target is chosen, both for the placeholder and for the merge button,
  // so the two tests must change together.
  return (
    <>
      <h3 className="font-semibold">{t('mobileProductDetail.management.merge.title')}</h3>
      <p className="text-small text-ink-muted">{t('mobileProductDetail.management.merge.description')}</p>
      <ButtonRow
        chevron="none"
        disabled={isLoading || isMerging}
        onClick={openPicker}
        className="-mx-4 mt-3 w-[calc(100%+32px)]! border-y border-line"
      >
        <span className="flex flex-wrap items-center justify-between gap-x-3">
          <span className={classNames('min-w-0', targetLabel === null && 'text-ink-faint')}>
            {targetLabel ?? t('mobileProductDetail.management.merge.targetPlaceholder')}
          </span>
          <span className="ml-auto font-medium text-action-ink">
            {t(`mobileProductDetail.management.merge.${isLoading ? 'loading' : 'select'}`)}
          </span>
        </span>
      </ButtonRow>
      <Button
        look="secondary"
        disabled={isLoading || targetLabel === null}
        busy={isMerging}
        busyLabel={t('mobileProductDetail.management.merge.progress')}
        onClick={merge}
        className="mt-3 w-full"
      >
        {t('mobileProductDetail.management.merge.action')}
      </Button>
      {errorText && (
        <Alert ref={showWhole} className="mt-3 scroll-mb-4">
          {errorText}
        </Alert>
      )}
    </>
  );
}

interface RemovalPanelProps {
  /** Nothing in the books names the product yet; otherwise it goes to the archive. */
  canDelete: boolean;
  /**
   * Called for deleting and for archiving alike, and the panel doesn't say which. The owner of the
   * handler has to decide that himself, in line with canDelete.
   */
  onRemove: () => void;
}

/**
 * Here canDelete changes only the words: true gives the deleteAllowed text with deleteAction,
 * false gives archiveOnly with archiveAction. The button looks dangerous in both cases.
 */
function RemovalPanel({ canDelete, onRemove }: RemovalPanelProps) {
  const t = useText(translateProductDetailText);
  return (
    <div className="mt-6">
      <h3 className="font-semibold">{t('mobileProductDetail.management.status.title')}</h3>
      <p className="text-small text-ink-muted">
        {t(`mobileProductDetail.management.status.${canDelete ? 'deleteAllowed' : 'archiveOnly'}`)}
      </p>
      <Button look="secondary" isDanger onClick={onRemove} className="mt-3 w-full">
        {t(`mobileProductDetail.management.status.${canDelete ? 'deleteAction' : 'archiveAction'}`)}
      </Button>
    </div>
  );
}
