import { Component, type ReactNode, useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { Alert } from '../ui/Alert';
import { Button } from '../ui/Button';
import { focusWithoutScroll } from '../ui/focus';
import { PageContainer } from '../ui/PageContainer';
import { useText } from '../ui/use-text';
import { translateSalesText } from './texts/sales-texts';

interface BoundaryState {
  hasError: boolean;
  retryAttempt: number;
}

/** Starts the sale screen afresh after it failed while drawing. React catches such errors only in a class. */
export class SaleRouteErrorBoundary extends Component<{ children: ReactNode }, BoundaryState> {
  override state: BoundaryState = { hasError: false, retryAttempt: 0 };

  static getDerivedStateFromError(): Partial<BoundaryState> {
    return { hasError: true };
  }

  retry = () => this.setState(({ retryAttempt }) => ({ hasError: false, retryAttempt: retryAttempt + 1 }));

  override render() {
    if (this.state.hasError) return <SaleRecoveryScreen onRetry={this.retry} />;
    return (
      <div key={this.state.retryAttempt} className="contents">
        {this.props.children}
      </div>
    );
  }
}

function SaleRecoveryScreen({ onRetry }: { onRetry: () => void }) {
  const t = useText(translateSalesText);
  const navigate = useNavigate();
  const headingRef = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    if (headingRef.current) focusWithoutScroll(headingRef.current);
  }, []);
  return (
    <PageContainer>
      <section className="grid gap-4 px-4 py-6">
        <h1 ref={headingRef} tabIndex={-1} className="text-title outline-none">
          {t('sales.new.recovery.heading')}
        </h1>
        <Alert>{t('sales.new.recovery.detail')}</Alert>
        <Button onClick={onRetry}>{t('sales.new.recovery.retry')}</Button>
        <Button look="secondary" onClick={() => navigate('/', { replace: true })}>
          {t('sales.new.recovery.home')}
        </Button>
      </section>
    </PageContainer>
  );
}
