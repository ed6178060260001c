// The chat in which the owner tags his products, one short question after the other.
import { useLayoutEffect, useRef } from 'react';
import { Navigate, useLocation, useSearchParams } from 'react-router';
import {
  type ReturnLocation,
  readTagChatProductId,
  tagChatReturnTarget,
} from '../../catalog/attributes/tag-chat-link';
import { useOptionalSyncContext } from '../../session/SyncProvider';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { TagChatScreen } from './screen/TagChatScreen';
import type { KeptAnswers } from './session/visit';

const productList: ReturnLocation = { pathname: '/products', search: '', state: null };

export function ProductAttributesPage() {
  const { canManageProducts } = useCurrentCapabilities();
  const businessId = useOptionalSyncContext()?.session?.user.businessId ?? null;
  const { state } = useLocation();
  const [query] = useSearchParams();
  const productId = readTagChatProductId(query);
  // Stays while he goes from one product to another, and is gone with the chat.
  const keptAnswers = useRef<KeptAnswers>(new Map());
  const isChatOpen = useRef(false);
  // Told before the talk itself is taken down.
  useLayoutEffect(() => {
    isChatOpen.current = true;
    return () => {
      isChatOpen.current = false;
    };
  }, []);
  if (!canManageProducts) return <Navigate to="/products" replace />;
  return (
    <TagChatScreen
      // Another product or another business begins a visit of its own.
      key={`${businessId} ${productId}`}
      focusProductId={productId}
      businessId={businessId}
      keptAnswers={keptAnswers}
      isChatOpen={isChatOpen}
      returnTo={productId === null ? productList : tagChatReturnTarget(state, productId)}
    />
  );
}
