import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { productListReturnState, readProductListReturnKey } from '../../../session/list-return';

export interface WaysFromProduct {
  /** The list comes back as it was left; from there nothing leads back into products that were looked at. */
  toList: () => void;
  /** To the product that this one has become; whoever has gone on meanwhile stays where he is. */
  toHeir: (productId: string) => void;
}

export function useWaysFromProduct(): WaysFromProduct {
  const navigate = useNavigate();
  const { key, state, search } = useLocation();
  const returnState = productListReturnState(readProductListReturnKey(key, state));
  const go = (pathname: string) => void navigate({ pathname, search }, { replace: true, state: returnState });
  const [heirId, setHeirId] = useState<string | null>(null);
  const goToHeir = useEffectEvent((productId: string) => go(`/products/${productId}`));
  useEffect(() => {
    if (heirId !== null) goToHeir(heirId);
  }, [heirId]);
  return { toList: () => go('/products'), toHeir: setHeirId };
}
