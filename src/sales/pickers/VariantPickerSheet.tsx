// The catalogue as a seller needs it with a customer waiting: three letters, one tap, one pack in the draft.
import { Package } from 'lucide-react';
import { useCallback, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import type { VariantPickerRow } from '../../catalog/variant-picker-rows';
import type { RoleCapabilities } from '../../session/roles';
import { Alert } from '../../ui/Alert';
import { BottomSheet } from '../../ui/BottomSheet';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { focusWithoutScroll } from '../../ui/focus';
import { useLocale } from '../../ui/LocaleProvider';
import { ListLoadingState } from '../../ui/loading';
import { PickerSearch } from '../../ui/PickerSearch';
import { useLatest } from '../../ui/use-latest';
import { VirtualRows } from '../../ui/VirtualRows';
import type { LineAdding, VariantSelection } from '../lines/use-line-adding';
import type { SalePageSheetState } from '../screen/use-sale-page-sheet-state';
import { translateSalesText } from '../texts/sales-texts';
import type { SalePageData } from '../view-model/use-sale-page-data';
import { VariantPickerRowCard } from './VariantPickerRowCard';

// A card that is as high as was thought need not be laid out twice.
const factsHeight = 94;
const costHeight = 20;
const optionHeight = 57;

export interface VariantPickerSheetProps {
  adding: LineAdding;
  sheets: SalePageSheetState;
  data: SalePageData;
  capabilities: RoleCapabilities;
}

export function VariantPickerSheet({ adding, sheets, data, capabilities }: VariantPickerSheetProps) {
  const { isAddingVariant, variantFailure } = adding;
  const { variantQuery } = sheets;
  const { isVariantPickerReady: isReady, viewModel } = data;
  const { saleType, variantPickerRows: rows } = viewModel;
  const { canViewCosts, canManageProducts } = capabilities;
  const { locale } = useLocale();
  const searchRef = useRef<HTMLInputElement>(null);
  const addingRef = useRef<HTMLParagraphElement>(null);
  // One function for the sheet's whole life, so that no card is drawn for a new one.
  const latestAddVariant = useLatest(adding.addVariantSelection);
  const addVariant = useCallback(
    (selection: VariantSelection) => latestAddVariant.current(selection),
    [latestAddVariant],
  );

  useEffect(() => {
    if (isAddingVariant && addingRef.current) focusWithoutScroll(addingRef.current);
  }, [isAddingVariant]);
  useEffect(() => {
    if (variantFailure !== null && !isAddingVariant && searchRef.current)
      focusWithoutScroll(searchRef.current);
  }, [variantFailure, isAddingVariant]);

  const saysOnePiece = !canManageProducts && variantFailure === null && isReady && rows.some(lacksPackSize);
  return (
    <BottomSheet
      fullScreen
      title={translateSalesText(
        locale,
        saleType === 'return' ? 'sales.variantPicker.title.return' : 'sales.variantPicker.title.add',
      )}
      closeDisabled={isAddingVariant}
      onBeforeClose={() => !adding.isAddingNow()}
      initialFocusRef={searchRef}
      onClose={adding.closeVariantPicker}
    >
      <PickerSearch
        inputRef={searchRef}
        label={translateSalesText(locale, 'sales.variantPicker.search.label')}
        placeholder={translateSalesText(locale, 'sales.variantPicker.search.placeholder')}
        value={variantQuery}
        onChange={adding.changeVariantQuery}
        disabled={isAddingVariant}
      >
        {variantFailure !== null && (
          <Alert aria-live="assertive" className="mt-3">
            <p className="font-semibold">{translateSalesText(locale, 'sales.variantPicker.error.title')}</p>
            {translateSalesText(locale, 'sales.variantPicker.error.addFailed')}
          </Alert>
        )}
      </PickerSearch>
      {isAddingVariant && (
        <p ref={addingRef} role="status" tabIndex={-1} className="sr-only">
          {translateSalesText(locale, 'sales.variantPicker.adding')}
        </p>
      )}
      {saysOnePiece && (
        <Alert tone="info" className="my-3">
          {translateSalesText(locale, 'sales.variantPicker.missingPack.sellerHelp')}
        </Alert>
      )}
      {!isReady && <ListLoadingState title={translateSalesText(locale, 'sales.variantPicker.loading')} />}
      {isReady && rows.length === 0 && (
        <EmptyState
          icon={<Package className="size-7" />}
          title={translateSalesText(locale, 'sales.variantPicker.empty')}
          action={canManageProducts && <ProductsButton />}
        >
          {saleType !== 'return' && translateSalesText(locale, 'sales.variantPicker.empty.inStockOnly')}
        </EmptyState>
      )}
      {isReady && (
        <div inert={isAddingVariant} aria-busy={isAddingVariant || undefined}>
          <VirtualRows
            items={rows}
            keyOf={({ variantId }) => variantId}
            estimateHeight={({ colorOptions }) =>
              factsHeight + (canViewCosts ? costHeight : 0) + colorOptions.length * optionHeight
            }
            resetKey={variantQuery.trim()}
          >
            {(row) => (
              <VariantPickerRowCard
                row={row}
                saleType={saleType}
                canViewCosts={canViewCosts}
                canManageProducts={canManageProducts}
                locale={locale}
                onAddVariant={addVariant}
              />
            )}
          </VirtualRows>
        </div>
      )}
    </BottomSheet>
  );
}

function ProductsButton() {
  const { locale } = useLocale();
  const navigate = useNavigate();
  return (
    <Button look="secondary" compact onClick={() => navigate('/products')}>
      {translateSalesText(locale, 'sales.variantPicker.empty.toProducts')}
    </Button>
  );
}

function lacksPackSize({ piecesPerPack, colorOptions }: VariantPickerRow): boolean {
  return colorOptions.length === 0
    ? piecesPerPack === null
    : colorOptions.some((option) => option.piecesPerPack === null);
}
