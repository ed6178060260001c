// Lists of goods to bring: put together during the day, fetched along the shelves, carried over with one tap.
import { useRef } from 'react';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { PlusIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { TabPanel, TabStrip } from '../../ui/TabStrip';
import { useText } from '../../ui/use-text';
import { AddGoodsView } from './AddGoodsView';
import { DraftDialogs } from './DraftDialogs';
import { DraftListView } from './DraftListView';
import { DraftRoutesView } from './DraftRoutesView';
import { TransferMapView } from './TransferMapView';
import { formatPieces } from './transfer-quantities';
import type { TransferDraftSheetProps } from './transfer-sheet-props';
import { translateTransferText } from './transfer-texts';
import { type AddGoods, useAddGoods } from './use-add-goods';
import { type TransferSheet, useTransferSheet } from './use-transfer-sheet';

const tabsId = 'transfer-lists';

export function TransferDraftSheet(props: TransferDraftSheetProps) {
  const t = useText(translateTransferText);
  const sheet = useTransferSheet(props);
  const adding = useAddGoods(props, sheet);
  const mapStepBackRef = useRef<() => boolean>(null);
  const { tab } = sheet;
  const shownTab = tab === 'drafts' ? 'drafts' : 'draft';
  return (
    <>
      <BottomSheet
        fullScreen
        title={t(`mobileProducts.transferDraft.sheet.title.${shownTab}`)}
        description={t('mobileProducts.transferDraft.sheet.description')}
        onStepBack={() => mapStepBackRef.current?.() || sheet.stepBack()}
        onBeforeClose={sheet.mayClose}
        onClose={props.onClose}
        footer={<SheetFooter sheet={sheet} adding={adding} currentStoreLabel={props.currentStoreLabel} />}
      >
        <TabStrip
          id={tabsId}
          label={t('mobileProducts.transferDraft.tabs.aria')}
          tabs={[
            { value: 'drafts', label: t('mobileProducts.transferDraft.tabs.drafts') },
            { value: 'draft', label: t('mobileProducts.transferDraft.tabs.draft') },
          ]}
          value={shownTab}
          onChange={sheet.switchTab}
          className="-mx-4 border-b border-line"
        />
        <TabPanel id={tabsId} value={shownTab}>
          {tab === 'drafts' && <DraftListView {...props} sheet={sheet} />}
          {tab === 'draft' && (
            // What is being carried over can't be changed any more.
            <div className="contents" inert={sheet.busyAction === 'execute'}>
              <DraftRoutesView {...props} sheet={sheet} />
            </div>
          )}
          {tab === 'add' && <AddGoodsView adding={adding} sheet={sheet} />}
          {tab === 'map' && (
            <TransferMapView {...props} focusRequest={sheet.mapFocus} stepBackRef={mapStepBackRef} />
          )}
        </TabPanel>
      </BottomSheet>
      <DraftDialogs sheet={sheet} />
    </>
  );
}

interface FooterProps {
  sheet: TransferSheet;
  adding: AddGoods;
  currentStoreLabel: string | null;
}

/** What went wrong stands over the buttons, where it pushes nothing that could just be tapped. */
function SheetFooter({ sheet, adding, currentStoreLabel }: FooterProps) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { tab, errorText, executedQuantity } = sheet;
  return (
    <>
      {errorText && (
        <Alert key={errorText} id="transfer-draft-error" className="max-h-40 basis-full overflow-y-auto">
          {errorText}
        </Alert>
      )}
      {!errorText && executedQuantity !== null && (
        <Alert tone="success" className="basis-full">
          {t('mobileProducts.transferDraft.success.executed', {
            quantity: formatPieces(executedQuantity, locale),
          })}
        </Alert>
      )}
      {tab === 'drafts' && <NewDraftButton sheet={sheet} currentStoreLabel={currentStoreLabel} />}
      {tab === 'draft' && <DraftButtons sheet={sheet} />}
      {tab === 'add' && <BackFromAdding sheet={sheet} adding={adding} />}
      {tab === 'map' && (
        <Button look="secondary" onClick={() => sheet.switchTab('draft')}>
          {t('mobileProducts.transferDraft.review.back')}
        </Button>
      )}
    </>
  );
}

function NewDraftButton({ sheet, currentStoreLabel }: Omit<FooterProps, 'adding'>) {
  const t = useText(translateTransferText);
  return (
    <Button
      icon={<PlusIcon className="size-5" />}
      disabled={sheet.isBusy && sheet.busyAction !== 'confirm-store'}
      busy={sheet.busyAction === 'confirm-store'}
      busyLabel={t('mobileProducts.transferDraft.store.pending')}
      onClick={sheet.startNew}
    >
      {sheet.isStoreUnconfirmed
        ? t('mobileProducts.transferDraft.store.confirm', {
            store: currentStoreLabel ?? t('mobileProducts.transferDraft.store.fallback'),
          })
        : t('mobileProducts.transferDraft.new')}
    </Button>
  );
}

const saveStateKeys = { saving: 'auto', error: 'failed', saved: 'saved', idle: 'saved' } as const;

function DraftButtons({ sheet }: { sheet: TransferSheet }) {
  const { locale } = useLocale();
  const t = useText(translateTransferText);
  const { form, isKept, status, plannedQuantity, busyAction, isBusy } = sheet;
  const isEmpty = form.lines.length === 0;
  // What the server refused is a list only once it is saved.
  const saveState = status === 'idle' && sheet.isUnsaved ? 'error' : status;
  return (
    <>
      <div role="status" className="basis-full text-small text-ink-muted">
        {isKept && !(isEmpty && status === 'idle')
          ? t(`mobileProducts.transferDraft.save.${saveStateKeys[saveState]}`)
          : t('mobileProducts.transferDraft.summary.empty')}
      </div>
      {(isKept || !isEmpty) && (
        <Button
          look="secondary"
          disabled={isBusy && busyAction !== 'save'}
          busy={busyAction === 'save'}
          busyLabel={t('mobileProducts.transferDraft.save.pending')}
          onClick={sheet.save}
        >
          {t(`mobileProducts.transferDraft.save.${status === 'error' ? 'retry' : 'action'}`)}
        </Button>
      )}
      {isEmpty ? (
        // All that can be done with it, so it stands where the thumb just was.
        <Button
          icon={<PlusIcon className="size-5" />}
          disabled={isBusy}
          onClick={() => sheet.switchTab('add')}
        >
          {t('mobileProducts.transferDraft.add.aria')}
        </Button>
      ) : (
        <Button
          disabled={(isBusy && busyAction !== 'execute') || plannedQuantity === null}
          busy={busyAction === 'execute'}
          busyLabel={t('mobileProducts.transferDraft.execute.pending')}
          onClick={sheet.execute}
        >
          {t('mobileProducts.transferDraft.execute.action', {
            quantity: formatPieces(plannedQuantity ?? 0, locale),
          })}
        </Button>
      )}
    </>
  );
}

function BackFromAdding({ sheet, adding }: Omit<FooterProps, 'currentStoreLabel'>) {
  const t = useText(translateTransferText);
  const { length } = sheet.form.lines;
  return (
    <>
      <div role="status" className="basis-full text-small text-ink-muted">
        {adding.justAddedText ?? t('mobileProducts.transferDraft.add.sourceHint')}
      </div>
      <Button look="secondary" onClick={() => sheet.switchTab('draft')}>
        {length > 0
          ? t('mobileProducts.transferDraft.add.backWithCount', { count: length })
          : t('mobileProducts.transferDraft.review.back')}
      </Button>
    </>
  );
}
