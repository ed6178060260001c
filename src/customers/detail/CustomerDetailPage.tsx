// One customer: what he owes and since when, what he bought and paid, and everything that can be done about it.
import { UserX } from 'lucide-react';
import { Navigate, useLocation, useNavigate, useParams } from 'react-router';
import { customerListReturnState, readCustomerListReturnKey } from '../../session/list-return';
import { useCurrentCapabilities } from '../../session/use-current-capabilities';
import { Button } from '../../ui/Button';
import { EmptyState } from '../../ui/EmptyState';
import { DetailLoadingState } from '../../ui/loading';
import { PageFrame } from '../../ui/PageFrame';
import { useText } from '../../ui/use-text';
import { CustomerScreen } from './CustomerScreen';
import { translateDetailText } from './detail-texts';
import { useCustomerDetail } from './use-customer-detail';

export function CustomerDetailPage() {
  const { canViewCustomerDetails } = useCurrentCapabilities();
  // A missing parameter becomes an empty string, so the code below deals with a string and not
  // with undefined.
  const { customerId = '' } = useParams();
  // Replacing the history entry keeps the refused address out of the way back, which would
  // otherwise redirect again. Because the return comes before CustomerDetailScreen is rendered,
  // its loading hook does not run for someone without the right.
  if (!canViewCustomerDetails) return <Navigate to="/customers" replace />;
  // The key mounts a new screen when the id changes. Without it an open sheet, a balance waiting
  // for the books or a changed photo could pass from one customer to the next.
  return <CustomerDetailScreen key={customerId} customerId={customerId} />;
}

function CustomerDetailScreen({ customerId }: { customerId: string }) {
  const t = useText(translateDetailText);
  // A null model inside a loaded detail means that there is no such customer, and leads to the
  // empty state. While detail itself is missing, that test is false and loading or error applies.
  const { detail, hasFailed, retry } = useCustomerDetail(customerId);
  const leave = useWayToCustomers();
  const backButton = <Button onClick={() => leave()}>{t('customers.detail.back')}</Button>;
  return (
    <PageFrame
      data={detail}
      loading={
        <DetailLoadingState
          title={t('customers.detail.loading.title')}
          detail={t('customers.detail.loading.detail')}
        />
      }
      error={
        hasFailed && (
          <>
            <strong className="block">{t('customers.detail.loadError.title')}</strong>
            {t('customers.detail.loadError.summary')}
          </>
        )
      }
      retryLabel={t('customers.retry')}
      onRetry={retry}
      empty={
        detail?.model === null && (
          <EmptyState
            icon={<UserX className="size-7" />}
            title={t('customers.detail.notFound.title')}
            action={backButton}
          >
            {t('customers.detail.notFound.detail')}
          </EmptyState>
        )
      }
    >
      {({ model, books }) => model && <CustomerScreen model={model} books={books} onLeave={leave} />}
    </PageFrame>
  );
}

/** The list comes back as it was left. */
function useWayToCustomers() {
  // The list's return key is taken from this page's own history entry and travels back as
  // navigation state. Called without options the function pushes an entry; after a deletion it is
  // called with replace, so that going back does not land on the deleted customer.
  const navigate = useNavigate();
  const location = useLocation();
  const state = customerListReturnState(readCustomerListReturnKey(location.key, location.state));
  return ({ replace = false } = {}) => void navigate('/customers', { replace, state });
}
