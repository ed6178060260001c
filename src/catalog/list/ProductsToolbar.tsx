// The head of the catalogue: what is in the list, the search, the filters, and what is running out.
import { formatCount, formatNumber, formatSignedCount } from '../../domain/format/numbers';
import { textLengthLimits } from '../../domain/records/limits';
import { itemUnitForms, pieceUnitForms } from '../../domain/text/unit-forms';
import { Button } from '../../ui/Button';
import { Chip } from '../../ui/Choice';
import { PlusIcon, WarningIcon } from '../../ui/icons';
import { useLocale } from '../../ui/LocaleProvider';
import { PageHeader } from '../../ui/PageHeader';
import { SearchField } from '../../ui/SearchField';
import { SearchTools } from '../../ui/SearchTools';
import { SelectChip } from '../../ui/SelectChip';
import { bandStyle } from '../../ui/styles';
import { useText } from '../../ui/use-text';
import {
  type ProductSortOption,
  productSortCompactLabelKeys,
  productSortDetailLabelKeys,
  productSortMenu,
  productSortMenuLabelKeys,
} from '../rows/product-sort';
import { ManagementLinks, type ManagementLinksProps } from './ManagementLinks';
import { translateProductsText } from './product-list-texts';

export interface ProductsToolbarProps extends SortMenuProps, StockAlertsButtonProps, ManagementLinksProps {
  isLoading: boolean;
  productCount: number;
  totalOnHand: number;
  query: string;
  onQueryChange: (query: string) => void;
  /** In words: what the list is narrowed to. */
  catalogFilterSummary: string;
  isFiltered: boolean;
  onOpenCatalogFilters: () => void;
  onAddProduct: () => void;
}

export function ProductsToolbar({
  isLoading,
  productCount,
  totalOnHand,
  query,
  onQueryChange,
  catalogFilterSummary,
  isFiltered,
  onOpenCatalogFilters,
  onAddProduct,
  ...controls
}: ProductsToolbarProps) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  const counts = [
    formatCount(productCount, locale, itemUnitForms),
    text('mobileProducts.toolbar.stockTotal', {
      count: formatSignedCount(totalOnHand, locale, pieceUnitForms),
    }),
  ].join(' · ');
  return (
    <div data-tour="mobile-products-toolbar" className={bandStyle}>
      <PageHeader
        title={text('mobileProducts.toolbar.title')}
        status={
          <span role="status" aria-atomic="true">
            {isLoading ? text('mobileProducts.toolbar.loading') : counts}
          </span>
        }
        action={
          controls.canManageProducts && (
            <Button
              aria-label={text('mobileProducts.toolbar.add')}
              icon={<PlusIcon className="size-5" />}
              onClick={onAddProduct}
            >
              {text('mobileProducts.toolbar.addShort')}
            </Button>
          )
        }
      />
      <div className="px-4 pb-3">
        <SearchField
          id="product-catalog-search"
          label={text('mobileProducts.toolbar.search.label')}
          placeholder={text('mobileProducts.toolbar.search.placeholder')}
          clearLabel={text('mobileProducts.toolbar.search.clear')}
          value={query}
          onChange={onQueryChange}
          maxLength={textLengthLimits.searchQuery}
          autoCorrect="off"
          spellCheck={false}
        />
        <SearchTools>
          <ManagementLinks {...controls} />
          <div className="mt-3 flex flex-wrap gap-2">
            <Chip
              chosen={isFiltered}
              menu
              aria-label={text('mobileProducts.toolbar.filters.aria', { summary: catalogFilterSummary })}
              aria-haspopup="dialog"
              onClick={onOpenCatalogFilters}
              className="min-w-0 flex-[1_1_9rem] gap-1! px-2!"
            >
              <span className="min-w-0 flex-1 truncate text-left">{catalogFilterSummary}</span>
            </Chip>
            <SortMenu {...controls} />
            {/* Its place is kept, so that nothing moves when the catalogue is there. */}
            {isLoading ? <span className="w-11" /> : <StockAlertsButton {...controls} />}
          </div>
        </SearchTools>
      </div>
    </div>
  );
}

interface SortMenuProps {
  sortOption: ProductSortOption;
  onSortOptionChange: (option: ProductSortOption) => void;
}

/** The phone's own list, under a face that is short enough to stand beside the filters. */
function SortMenu({ sortOption, onSortOptionChange }: SortMenuProps) {
  const text = useText(translateProductsText);
  return (
    <SelectChip
      compact
      label={text('mobileProducts.toolbar.sort.aria')}
      title={text('mobileProducts.toolbar.sort.title', {
        label: text(productSortDetailLabelKeys[sortOption]),
      })}
      options={productSortMenu.map((option) => ({
        value: option,
        label: text(productSortMenuLabelKeys[option]),
      }))}
      value={sortOption}
      onChange={onSortOptionChange}
      className="shrink-0"
    >
      <span className="hidden text-ink-muted min-[440px]:inline">
        {text('mobileProducts.toolbar.sort.prefix')}{' '}
      </span>
      {text(productSortCompactLabelKeys[sortOption])}
    </SelectChip>
  );
}

interface StockAlertsButtonProps {
  outOfStockCount: number;
  lowStockCount: number;
  onOpenStockAlerts: () => void;
}

function StockAlertsButton({ outOfStockCount, lowStockCount, onOpenStockAlerts }: StockAlertsButtonProps) {
  const { locale } = useLocale();
  const text = useText(translateProductsText);
  const total = outOfStockCount + lowStockCount;
  if (total === 0) return null;
  const out = outOfStockCount > 0 && { count: formatNumber(outOfStockCount, locale) };
  const low = lowStockCount > 0 && { count: formatNumber(lowStockCount, locale) };
  const tooltip = [
    out && text('mobileProducts.toolbar.alerts.tooltip.out', out),
    low && text('mobileProducts.toolbar.alerts.tooltip.low', low),
  ];
  const summary = [
    out && text('mobileProducts.toolbar.alerts.summary.out', out),
    low && text('mobileProducts.toolbar.alerts.summary.low', low),
  ];
  return (
    <button
      type="button"
      title={tooltip.filter(Boolean).join(' · ')}
      aria-label={text('mobileProducts.toolbar.alerts.open', { summary: summary.filter(Boolean).join('; ') })}
      aria-haspopup="dialog"
      onClick={onOpenStockAlerts}
      className="relative flex size-11 shrink-0 items-center justify-center rounded-full bg-mark text-on-mark transition-[scale] active:scale-[0.97]"
    >
      <WarningIcon className="size-5" />
      <span className="absolute -top-1 -right-1 flex min-h-5 min-w-5 items-center justify-center rounded-full bg-inverse px-1 text-micro font-medium text-on-inverse">
        {total > 99 ? '99+' : total}
      </span>
    </button>
  );
}
