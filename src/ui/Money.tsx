// An amount as it stands in a column: digits that never break, the currency small and quiet after them.
import { classNames } from './styles';

const sizes = {
  small: ['text-small', 'text-micro'],
  body: ['text-body', 'text-small'],
  heading: ['text-heading', 'text-small'],
  title: ['text-title', 'text-small'],
  figure: ['text-figure', 'text-heading font-normal'],
} as const;

const tones = {
  plain: '',
  in: 'text-success',
  out: 'text-danger',
  /** Marked like cloth, on yellow; on the dark panel the figures themselves are yellow. */
  debt: 'rounded-badge bg-mark text-on-mark px-1.5 py-px -mx-1.5 in-[.hero]:bg-transparent in-[.hero]:text-warning',
};

export interface MoneyProps {
  /** A ready money text, "1 250 000 сум". */
  children: string;
  size?: keyof typeof sizes;
  tone?: keyof typeof tones;
  className?: string;
}

export function Money({ children, size = 'body', tone = 'plain', className }: MoneyProps) {
  const { digits, currency } = splitMoneyText(children);
  const [digitSize, currencySize] = sizes[size];
  const isZero = /0/.test(digits) && !/[1-9]/.test(digits);
  return (
    <span
      className={classNames(
        'inline-block whitespace-nowrap font-semibold',
        digitSize,
        isZero ? 'text-ink-faint' : tones[tone],
        className,
      )}
    >
      {digits}
      {currency !== '' && (
        <span
          className={classNames(
            'font-normal tracking-normal',
            currencySize,
            tone === 'debt' && !isZero ? 'in-[.hero]:text-ink-muted' : 'text-ink-muted',
          )}
        >
          <span className="inline-block w-1" aria-hidden="true" />
          <span className="sr-only"> </span>
          {currency}
        </span>
      )}
    </span>
  );
}

/** The currency stands after the last plain blank; the blanks between digit groups must hold together. */
export function splitMoneyText(text: string): { digits: string; currency: string } {
  const match = /^(.*\S) (\D+)$/u.exec(text);
  return {
    digits: (match?.[1] ?? text).replaceAll(' ', '\u00a0'),
    currency: match?.[2] ?? '',
  };
}
