import { Package } from 'lucide-react';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { useText } from '../../ui/use-text';
import { translateProductsText } from './product-list-texts';

export interface EmptyCatalogProps {
  query: string;
  isArchive: boolean;
  hasLocationFilter: boolean;
  onChangeFilters: () => void;
  /** Left out for whoever may not add any. */
  onAddProduct?: (() => void) | undefined;
}

/** Why the list has nothing: what is nearest to what the user has just done comes first. */
export function EmptyCatalog(props: EmptyCatalogProps) {
  const text = useText(translateProductsText);
  const { query, isArchive, hasLocationFilter, onChangeFilters, onAddProduct } = props;
  const icon = <Package className="size-7" />;
  if (query !== '') {
    const key = hasLocationFilter
      ? 'mobileProducts.screen.searchEmpty.locations'
      : 'mobileProducts.screen.searchEmpty';
    return <EmptyState icon={icon} title={text(key, { query })} />;
  }
  if (hasLocationFilter) {
    return (
      <EmptyState
        icon={icon}
        title={text('mobileProducts.screen.empty.locations.title')}
        action={
          <Button look="secondary" onClick={onChangeFilters}>
            {text('mobileProducts.screen.empty.changeFilters')}
          </Button>
        }
      >
        {text('mobileProducts.screen.empty.locations.detail')}
      </EmptyState>
    );
  }
  if (isArchive) {
    return (
      <EmptyState icon={icon} title={text('mobileProducts.screen.empty.archive.title')}>
        {text('mobileProducts.screen.empty.archive.detail')}
      </EmptyState>
    );
  }
  return (
    <EmptyState
      icon={icon}
      title={text('mobileProducts.screen.empty.active.title')}
      action={
        onAddProduct && (
          <Button look="secondary" onClick={onAddProduct}>
            {text('mobileProducts.screen.empty.add')}
          </Button>
        )
      }
    >
      {text('mobileProducts.screen.empty.active.detail')}
    </EmptyState>
  );
}
