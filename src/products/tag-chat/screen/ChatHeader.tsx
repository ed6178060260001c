import { ArrowLeft } from 'lucide-react';
import { Link } from 'react-router';
import { translateProductAttributesText } from '../../../catalog/attributes/product-attributes-texts';
import { type ReturnLocation, tagChatRoutePath } from '../../../catalog/attributes/tag-chat-link';
import { formatNumber } from '../../../domain/format/numbers';
import { useLocale } from '../../../ui/LocaleProvider';
import { useText } from '../../../ui/use-text';

interface ChatHeaderProps {
  returnTo: ReturnLocation;
  isQueue: boolean;
  progress: Progress | null;
}

export function ChatHeader({ returnTo, isQueue, progress }: ChatHeaderProps) {
  const text = useText(translateProductAttributesText);
  const back = isQueue ? 'back' : returnTo.pathname === tagChatRoutePath ? 'backToChat' : 'backToProduct';
  return (
    <header
      ref={tellHeight}
      className="z-20 bg-surface [@media(min-height:37.5rem)]:sticky [@media(min-height:37.5rem)]:top-[calc(56px+env(safe-area-inset-top))]"
    >
      <div className="flex min-h-14 items-center pr-4 pl-1">
        <Link
          to={returnTo}
          state={returnTo.state}
          // Nothing leads back into the chat from where it was opened.
          replace
          aria-label={text(`mobileProductAttributes.${back}`)}
          className="inline-flex size-[clamp(44px,2.75rem,56px)] shrink-0 items-center justify-center rounded-full transition-[scale] active:scale-[0.97]"
        >
          <ArrowLeft className="size-5.5" />
        </Link>
        <div className="min-w-0 flex-1">
          <h1 className="text-heading">{text('mobileProductAttributes.title')}</h1>
          <p className="text-small text-ink-muted">{text('mobileProductAttributes.subtitle')}</p>
        </div>
        {progress && <ProgressCount {...progress} />}
      </div>
      {progress && <ProgressThread {...progress} />}
    </header>
  );
}

interface Progress {
  done: number;
  total: number;
}

function ProgressCount({ done, total }: Progress) {
  const { locale } = useLocale();
  const text = useText(translateProductAttributesText);
  const numbers = { done: formatNumber(done, locale), total: formatNumber(total, locale) };
  return (
    <div role="status" className="ml-2 text-small text-ink-muted">
      <span className="sr-only">{text('mobileProductAttributes.progress', numbers)}</span>
      <span aria-hidden="true">
        <span className="text-body font-semibold text-ink">{numbers.done}</span>/{numbers.total}
      </span>
    </div>
  );
}

function ProgressThread({ done, total }: Progress) {
  const share = total === 0 ? 0 : Math.round((done / total) * 100);
  return (
    <div aria-hidden="true" className="h-[3px] bg-line">
      <div
        className="h-full rounded-r-full bg-action transition-[width] duration-slow"
        style={{ width: `${share}%` }}
      />
    </div>
  );
}

const tallestStickyPx = 96;

/** The product sticks under this header, however high its words make it; with large text only the product stays. */
function tellHeight(header: HTMLElement) {
  const observer = new ResizeObserver(() => {
    const height = header.offsetHeight;
    const isTall = height > tallestStickyPx;
    header.style.position = isTall ? 'static' : '';
    header.parentElement?.style.setProperty('--chat-header', isTall ? '0px' : `${height}px`);
  });
  observer.observe(header);
  return () => observer.disconnect();
}
