// Everything that rises over the sale screen, each while its state says so.

import type { SaleDraft } from '../domain/records/sale-drafts';
import { useText } from '../ui/use-text';
import { VoiceSheet } from '../voice/sheet/VoiceSheet';
import { CostFixSheet } from './checkout/CostFixSheet';
import { FinalizeSheet } from './checkout/FinalizeSheet';
import { DraftDateSheet } from './drafts/DraftDateSheet';
import { DraftRemovalDialog } from './drafts/DraftRemovalDialog';
import type { CheckoutEntries } from './drafts/draft-memory';
import { readDraftMemory, rememberOfDraft } from './drafts/draft-memory';
import { RemoveLineDialog } from './lines/RemoveLineDialog';
import { CustomerPickerSheet } from './pickers/CustomerPickerSheet';
import { DuplicateVariantSheet } from './pickers/DuplicateVariantSheet';
import { PackEntrySheet } from './pickers/PackEntrySheet';
import { VariantPickerSheet } from './pickers/VariantPickerSheet';
import { translateSalesText } from './texts/sales-texts';
import type { SaleScreen } from './use-sale-screen';

export function SaleSheets({ screen }: { screen: SaleScreen }) {
  const { data, details, messages, removal, sheets, tabs } = screen;
  return (
    <>
      {screen.isDateSheetOpen && (
        <DraftDateSheet
          dayKey={data.viewModel.dayKey}
          maxDayKey={screen.today}
          onApply={details.applyDraftDay}
          onClose={() => screen.setDateSheetOpen(false)}
        />
      )}
      {sheets.isCustomerSheetOpen && <CustomerPicker screen={screen} />}
      <GoodsSheets screen={screen} />
      <CheckoutSheets screen={screen} />
      {removal.target && (
        <RemoveLineDialog
          line={removal.target}
          isConfirming={removal.isConfirming}
          hasError={messages.hasLineRemovalFailed}
          onCancel={removal.cancelLineRemoval}
          onConfirm={removal.confirmLineRemoval}
        />
      )}
      {tabs.removalTarget !== null && (
        <DraftRemovalDialog
          isCorrectionDraft={screen.isCorrectionDraft && tabs.removalTarget === data.viewModel.draft?.id}
          onCancel={tabs.cancelDraftRemoval}
          onConfirm={tabs.confirmDraftRemoval}
        />
      )}
    </>
  );
}

function CustomerPicker({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { customer, data, messages, sheets } = screen;
  const { customerFailure } = messages;
  return (
    <CustomerPickerSheet
      mode={sheets.customerSheetMode}
      query={screen.customerQuery}
      rows={data.viewModel.customerPickerRows}
      isReady={data.isCustomerPickerReady}
      selectedCustomerId={data.viewModel.selectedCustomer?.id ?? null}
      canViewCustomerBalances={screen.capabilities.canViewCustomerBalances}
      createForm={customer.createForm}
      isSaving={customer.isCreatingCustomer}
      errorMessage={
        customerFailure === 'create' || customerFailure === 'select'
          ? t(`sales.customerPicker.error.${customerFailure}Failed`)
          : null
      }
      onClose={customer.closeCustomerPicker}
      onQueryChange={screen.setCustomerQuery}
      onSelect={customer.setDraftCustomer}
      onStartCreate={customer.startCreate}
      onCancelCreate={customer.cancelCreate}
      onCreateFormChange={customer.changeCreateForm}
      onCreateSubmit={customer.createCustomerFromPicker}
    />
  );
}

function GoodsSheets({ screen }: { screen: SaleScreen }) {
  const { adding, capabilities, data, sheets } = screen;
  const { saleType, variantPickerRows } = data.viewModel;
  return (
    <>
      {sheets.isVariantSheetOpen && (
        <VariantPickerSheet
          saleType={saleType}
          variantQuery={screen.variantQuery}
          rows={variantPickerRows}
          isReady={data.isVariantPickerReady}
          isAddingVariant={adding.isAddingVariant}
          canViewCosts={capabilities.canViewCosts}
          canManageProducts={capabilities.canManageProducts}
          errorKind={adding.variantFailure}
          onVariantQueryChange={adding.changeVariantQuery}
          onAddVariant={adding.addVariantSelection}
          onClose={adding.closeVariantPicker}
        />
      )}
      {sheets.isVoiceSheetOpen && (
        <VoiceSheet
          rows={variantPickerRows}
          isReady={data.isVariantPickerReady}
          onAddProduct={adding.addVoiceProduct}
          onChangeQuantity={adding.changeVoiceQuantity}
          onChooseManually={() => {
            sheets.closeVoiceSheet();
            adding.openVariantPicker();
          }}
          onClose={sheets.closeVoiceSheet}
        />
      )}
      {adding.duplicateChoice && (
        <DuplicateVariantSheet onChoose={adding.chooseDuplicateLine} onClose={adding.closeDuplicateChoice} />
      )}
      {adding.packEntry && (
        <PackEntrySheet
          operationKind={saleType === 'return' ? 'return' : 'sale'}
          value={adding.packEntry.text}
          errorKind={adding.packEntry.errorKind}
          isPackPersisted={adding.packEntry.isPackPersisted}
          isSaving={adding.isAddingVariant}
          onValueChange={adding.changePackText}
          onSubmit={adding.submitPackEntry}
          onClose={adding.closePackEntry}
        />
      )}
    </>
  );
}

function CheckoutSheets({ screen }: { screen: SaleScreen }) {
  const t = useText(translateSalesText);
  const { data, finalize, messages, moneyConfig, note, sheets } = screen;
  const { viewModel } = data;
  const { draft } = viewModel;
  return (
    <>
      {sheets.isFinalizeSheetOpen && draft && (
        <FinalizeSheet
          saleType={viewModel.saleType}
          total={viewModel.total}
          moneyConfig={moneyConfig}
          lines={viewModel.lines}
          selectedCustomer={viewModel.selectedCustomer}
          correction={viewModel.correction}
          canFixCost={screen.capabilities.canManageProducts}
          isSubmitting={finalize.isSubmitting}
          errorMessage={
            note.hasSaveFailed
              ? t('sales.new.note.error.saveFailed')
              : messages.hasSubmissionFailed
                ? messages.submissionRefusal
                : null
          }
          hasSubmissionError={messages.hasSubmissionFailed}
          dayKeyLabel={viewModel.isDayKeyToday ? null : viewModel.dayKeyLabel}
          onClose={() => {
            messages.show({ hasSubmissionFailed: false });
            sheets.closeFinalizeSheet();
          }}
          onClearSubmissionError={() => messages.show({ hasSubmissionFailed: false })}
          onOpenCostFix={finalize.openCostFix}
          onConfirm={finalize.submitFinalize}
          onPrintDraft={finalize.printDraftReceipt}
          loadEntries={() => loadCheckoutEntries(draft)}
          onEntriesChange={(entries) =>
            rememberOfDraft(draft.id, { checkout: { customerId: draft.customerId, entries } })
          }
        />
      )}
      {finalize.costFixSheet && <CostFixSheet {...finalize.costFixSheet} moneyConfig={moneyConfig} />}
    </>
  );
}

/** As long as the cart and its customer are the same, its checkout opens with what was entered. */
function loadCheckoutEntries({ id, customerId }: SaleDraft): CheckoutEntries | undefined {
  const { checkout } = readDraftMemory(id);
  return checkout?.customerId === customerId ? checkout.entries : undefined;
}
