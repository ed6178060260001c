import { useLocation, useNavigate } from 'react-router';
import { productListReturnState, readProductListReturnKey } from '../../../session/list-return';

export interface WaysFromProduct {
  /** The list comes back as it was left. */
  toList: () => void;
  /** The same, with no way back to a product that is gone. */
  toListForGood: () => void;
  /** To the product that this one has become. */
  toHeir: (productId: string) => void;
}

export function useWaysFromProduct(): WaysFromProduct {
  const navigate = useNavigate();
  const { key, state, search } = useLocation();
  const returnState = productListReturnState(readProductListReturnKey(key, state));
  const go = (pathname: string, replace: boolean) =>
    void navigate({ pathname, search }, { replace, state: returnState });
  return {
    toList: () => go('/products', false),
    toListForGood: () => go('/products', true),
    toHeir: (productId) => go(`/products/${productId}`, true),
  };
}
