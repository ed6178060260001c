import { CircleAlert } from 'lucide-react';
import { reloadWhenReachable } from '../platform/reload-page';
import { Band } from '../ui/Band';
import { Button } from '../ui/Button';
import { EmptyState } from '../ui/EmptyState';
import { PageContainer } from '../ui/PageContainer';
import { useSingleRun } from '../ui/use-single-run';
import { useText } from '../ui/use-text';
import { translateBootText } from './boot/boot-texts';

/** Stands in a screen's place when its code could not be loaded or it failed while drawing. */
export function ScreenErrorView({ retry = reloadWhenReachable }: { retry?: () => Promise<void> }) {
  const text = useText(translateBootText);
  const retrying = useSingleRun();
  return (
    <PageContainer>
      <Band role="alert">
        <EmptyState
          icon={<CircleAlert className="size-7" />}
          title={<h1>{text('boot.screenError.heading')}</h1>}
          action={
            <Button
              busy={retrying.isRunning}
              busyLabel={text('boot.screenError.retrying')}
              onClick={() => void retrying.run(retry)}
            >
              {text('boot.error.retry')}
            </Button>
          }
        >
          {text('boot.screenError.detail')}
        </EmptyState>
      </Band>
    </PageContainer>
  );
}
