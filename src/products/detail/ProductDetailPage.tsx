// One product: how much there is and where, what it has earned, and everything that can be done about it.
import { PackageX } from 'lucide-react';
import { useParams } from 'react-router';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { DetailLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useFocusOnOpen } from '../../ui/use-focus-on-open';
import { useText } from '../../ui/use-text';
import { useWaysFromProduct } from './actions/use-ways-from-product';
import { translateProductDetailText } from './model/detail-texts';
import { useProductDetail } from './model/use-product-detail';
import { ProductScreen } from './ProductScreen';

export function ProductDetailPage() {
  const { productId = '' } = useParams();
  return <ProductDetailScreen key={productId} productId={productId} />;
}

function ProductDetailScreen({ productId }: { productId: string }) {
  const t = useText(translateProductDetailText);
  const { detail, history, hasFailed, retry } = useProductDetail(productId);
  const ways = useWaysFromProduct();
  const backButton = <Button onClick={ways.toList}>{t('mobileProductDetail.backToProducts')}</Button>;
  return (
    <PageFrame
      data={detail}
      loading={
        <DetailLoadingState
          title={t('mobileProductDetail.loading.title')}
          detail={t('mobileProductDetail.loading.detail')}
        />
      }
      error={
        hasFailed && (
          <>
            <strong className="block">{t('mobileProductDetail.loadError.title')}</strong>
            {t('mobileProductDetail.loadError.detail')}
            <Button look="text" className="-mb-3" onClick={ways.toList}>
              {t('mobileProductDetail.backToProducts')}
            </Button>
          </>
        )
      }
      retryLabel={t('mobileProductDetail.loadError.retry')}
      onRetry={retry}
      empty={
        detail === null && (
          <EmptyState icon={<PackageX className="size-7" />} title={<NotFoundHeading />} action={backButton}>
            {t('mobileProductDetail.notFound.detail')}
          </EmptyState>
        )
      }
    >
      {(found) => found && <ProductScreen detail={found} history={history} ways={ways} />}
    </PageFrame>
  );
}

/** Says at once to those who can't see it that there is no such product. */
function NotFoundHeading() {
  const t = useText(translateProductDetailText);
  const headingRef = useFocusOnOpen<HTMLHeadingElement>();
  return (
    <h1 ref={headingRef} tabIndex={-1} className="outline-none">
      {t('mobileProductDetail.notFound.title')}
    </h1>
  );
}
