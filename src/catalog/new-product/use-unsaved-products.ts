import { useRef, useState } from 'react';
import {
  blankProducts,
  keepUnsavedProducts,
  readUnsavedProducts,
  type UnsavedProducts,
} from './unsaved-products';

export interface UnsavedProductsState {
  products: UnsavedProducts;
  change: (update: (products: UnsavedProducts) => Partial<UnsavedProducts>) => void;
}

/** What is typed, kept with every letter. */
export function useUnsavedProducts(locationId: string): UnsavedProductsState {
  const [products, setProducts] = useState(() => readUnsavedProducts() ?? blankProducts(locationId));
  // A save that is under way changes them between two renders.
  const latest = useRef(products);
  return {
    products,
    change(update) {
      latest.current = { ...latest.current, ...update(latest.current) };
      keepUnsavedProducts(latest.current);
      setProducts(latest.current);
    },
  };
}
