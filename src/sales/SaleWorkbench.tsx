// The open draft between its tabs and the total: what kind of sale, for whom, and the goods.

import { saleTypeKeepsCustomer } from '../accounting/drafts/draft-rules';
import { QuickExpensePanel } from '../daybook/expenses/QuickExpensePanel';
import { Band, BandHeading } from '../ui/Band';
import { Button } from '../ui/Button';
import { EmptyState } from '../ui/EmptyState';
import { PackageIcon, PlusIcon } from '../ui/icons';
import { useText } from '../ui/use-text';
import { MicrophoneButton } from '../voice/MicrophoneButton';
import { translateVoiceEntryText } from '../voice/voice-entry-texts';
import { SaleNoteEditor } from './drafts/NoteEditor';
import { OperationSwitch, SaleTypeToggle } from './drafts/OperationSwitch';
import { SaleCustomerCard } from './pickers/CustomerCard';
import { SaleLines } from './SaleLines';
import { SaleOffers } from './SaleOffers';
import { translateSalesText } from './texts/sales-texts';
import type { SaleScreen } from './use-sale-screen';

export function SaleWorkbench({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { details, drafts, isExpenseOperation, isLocked } = screen;
  const isReturn = details.saleType === 'return';
  const isLoading = !isExpenseOperation && screen.isLoading;
  const isHeld = isLocked || (drafts.isBusy && !screen.isLoading);
  return (
    <div inert={isHeld} aria-busy={isHeld || isLoading || undefined} className="contents">
      <Band divided data-tour="mobile-sale-workbench">
        <OperationSwitch
          value={isExpenseOperation ? 'expense' : isReturn ? 'return' : 'sale'}
          canCreateExpenses={screen.capabilities.canCreateExpenses}
          saleInteractionDisabled={drafts.isBusy || screen.tabs.isNewDraftComing}
          onChange={screen.changeOperation}
        />
        {isLoading && (
          <p role="status" className="px-4 py-3 text-ink-muted">
            {t('sales.new.draft.loading')}
          </p>
        )}
        {!isExpenseOperation && !isLoading && <DraftDetailRows screen={screen} />}
      </Band>
      {isExpenseOperation && <QuickExpensePanel />}
      {!isExpenseOperation && !isLoading && <DraftGoods screen={screen} />}
    </div>
  );
}

function DraftDetailRows({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { capabilities, customer, details, note, sheets, view } = screen;
  const { saleType } = details;
  const { selectedCustomer } = view;
  const heading = saleType === 'return' ? 'return' : 'sale';
  return (
    <>
      <h2 className="sr-only">{t(`sales.new.workbench.heading.${heading}`)}</h2>
      {saleType !== 'return' && <SaleTypeToggle saleType={saleType} onSelect={details.changeSaleType} />}
      {saleTypeKeepsCustomer(saleType) && (
        <SaleCustomerCard
          customer={selectedCustomer}
          balanceLabel={
            capabilities.canViewCustomerBalances ? (selectedCustomer?.outstandingLabel ?? null) : null
          }
          onOpen={sheets.openCustomerSheet}
          onRemove={() => customer.setDraftCustomer(null)}
        />
      )}
      <SaleNoteEditor
        isOpen={note.isEditorOpen}
        isSaving={note.isSaving}
        value={note.text}
        hasSaveError={note.hasSaveFailed}
        saveErrorMessage={note.hasSaveFailed ? t('sales.new.note.error.saveFailed') : null}
        inputRef={note.inputRef}
        summaryButtonRef={note.summaryButtonRef}
        onDone={note.finishNoteEditing}
        onChange={note.change}
        onBlur={note.flushNoteAutosave}
        onOpen={note.openEditor}
      />
    </>
  );
}

function DraftGoods({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const isEmpty = screen.view.lines.length === 0;
  const tVoice = useText(translateVoiceEntryText);
  const addButtons = (
    <div className="flex items-center justify-center gap-3">
      <Button
        data-tour="mobile-sale-add-product"
        look={isEmpty ? 'primary' : 'secondary'}
        icon={<PlusIcon className="size-5" />}
        className={isEmpty ? undefined : 'flex-1'}
        onClick={() => screen.adding.openVariantPicker()}
      >
        {t('sales.new.products.action.add')}
      </Button>
      <MicrophoneButton
        active={screen.sheets.isVoiceSheetOpen}
        ariaLabel={tVoice('salesVoice.action.open')}
        onClick={screen.adding.openVoiceInput}
      />
    </div>
  );
  return (
    <section data-tour="mobile-sale-products">
      <BandHeading>{t('sales.new.products.title')}</BandHeading>
      {isEmpty ? (
        <Band>
          <EmptyState
            icon={<PackageIcon className="size-7" />}
            title={t('sales.new.products.empty.title')}
            action={addButtons}
          >
            {t('sales.new.products.empty.detail')}
          </EmptyState>
        </Band>
      ) : (
        <>
          <SaleLines screen={screen} />
          <div className="px-4 pt-1 pb-6">{addButtons}</div>
        </>
      )}
      <SaleOffers screen={screen} />
    </section>
  );
}
