// Everything that rises over the sale screen, each while its state says so.

import { VoiceSheet } from '../voice/sheet/VoiceSheet';
import { CostFixSheet } from './checkout/CostFixSheet';
import { FinalizeSheet } from './checkout/FinalizeSheet';
import { DraftDateSheet } from './drafts/DraftDateSheet';
import { DraftRemovalDialog } from './drafts/DraftRemovalDialog';
import { RemoveLineDialog } from './lines/RemoveLineDialog';
import { CustomerPickerSheet } from './pickers/CustomerPickerSheet';
import { DuplicateVariantSheet } from './pickers/DuplicateVariantSheet';
import { PackEntrySheet } from './pickers/PackEntrySheet';
import { VariantPickerSheet } from './pickers/VariantPickerSheet';
import type { SaleScreen } from './use-sale-screen';

export function SaleSheets({ screen }: { screen: SaleScreen }) {
  const { capabilities, customer, data, details, messages, removal, sheets, tabs } = screen;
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
      {sheets.isCustomerSheetOpen && (
        <CustomerPickerSheet customer={customer} sheets={sheets} data={data} capabilities={capabilities} />
      )}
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

function GoodsSheets({ screen }: { screen: SaleScreen }) {
  const { adding, capabilities, data, sheets } = screen;
  const { saleType, variantPickerRows } = data.viewModel;
  return (
    <>
      {sheets.isVariantSheetOpen && (
        <VariantPickerSheet adding={adding} sheets={sheets} data={data} capabilities={capabilities} />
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
      {adding.duplicateChoice && <DuplicateVariantSheet adding={adding} />}
      {adding.packEntry && (
        <PackEntrySheet adding={adding} entry={adding.packEntry} isReturn={saleType === 'return'} />
      )}
    </>
  );
}

function CheckoutSheets({ screen }: { screen: SaleScreen }) {
  const { data, finalize, moneyConfig, sheets } = screen;
  const { viewModel } = data;
  const { draft } = viewModel;
  return (
    <>
      {sheets.isFinalizeSheetOpen && draft && (
        <FinalizeSheet finalize={finalize} draft={draft} viewModel={viewModel} moneyConfig={moneyConfig} />
      )}
      {finalize.costFixSheet && <CostFixSheet {...finalize.costFixSheet} moneyConfig={moneyConfig} />}
    </>
  );
}
