// An amount as it stands in a column: digits that never break, the currency small and quiet after them. Foreign money
// speaks up: its code is bold and as wide as any other, and its fraction is thin, so 1 234,5 is never read as 12 345.
import { withMinusSign } from '../domain/format/scaled-decimals';
import { classNames } from './styles';

const sizes = {
  small: ['text-small', 'text-micro'],
  body: ['text-body', 'text-small'],
  heading: ['text-heading', 'text-small'],
  title: ['text-title', 'text-small'],
  figure: ['text-figure', 'text-heading'],
} as const;

const tones = {
  plain: '',
  in: 'text-success',
  out: 'text-danger',
  /** What raises a debt, in a ledger where every other amount lowers it. */
  owed: 'text-warning',
  /** Marked like cloth, on yellow; on the dark panel the figures themselves are yellow. */
  debt: 'rounded-badge bg-mark text-on-mark px-1.5 py-px -mx-1.5 in-[.hero]:bg-transparent in-[.hero]:text-warning',
};

export interface MoneyProps {
  /** A ready money text, "1 250 000 сум"; pieces go the same way, "216 шт.". */
  children: string;
  size?: keyof typeof sizes;
  tone?: keyof typeof tones;
  className?: string;
}

export function Money({ children, size = 'body', tone = 'plain', className }: MoneyProps) {
  const { digits, currency } = splitMoneyText(children);
  const [whole, fraction] = digits.split(/(?=[.,]\d+$)/);
  const [digitSize, currencySize] = sizes[size];
  const isForeign = isForeignCurrency(currency);
  const isZero = isZeroText(digits);
  return (
    <span
      className={classNames(
        'inline-block whitespace-nowrap font-semibold',
        digitSize,
        isZero ? 'text-ink-faint' : tones[tone],
        className,
      )}
    >
      {whole}
      {fraction && <span className="font-normal">{fraction}</span>}
      {currency !== '' && (
        <>
          <span className="inline-block w-1" aria-hidden="true" />
          <span className="sr-only"> </span>
          <span
            className={classNames(
              'tracking-normal',
              currencySize,
              isForeign ? 'inline-block min-w-[1.9em] text-right font-semibold' : 'font-normal',
              currencyTone(isForeign, tone === 'debt' && !isZero),
            )}
          >
            {currency}
          </span>
        </>
      )}
    </span>
  );
}

function currencyTone(isForeign: boolean, isDebt: boolean): string {
  if (!isForeign) return isDebt ? 'in-[.hero]:text-ink-muted' : 'text-ink-muted';
  return isDebt ? 'in-[.hero]:text-ink' : 'text-ink';
}

/** Amounts inside a sentence: plain text in which only foreign money names itself. */
export function MoneyText({ children }: { children: string }) {
  return children.split(/\b(CNY|KGS|USD)\b/).map((part, index) =>
    isForeignCurrency(part) ? (
      // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text never move
      <span key={index} className="font-semibold">
        {part}
      </span>
    ) : (
      part
    ),
  );
}

/** The business's own money goes by a word («сум»), all other by its code. */
export function isForeignCurrency(currency: string): boolean {
  return /^[A-Z]{3}$/.test(currency);
}

export function isZeroText(text: string): boolean {
  return /0/.test(text) && !/[1-9]/.test(text);
}

/** The currency stands after the last plain blank; the blanks between digit groups must hold together. */
export function splitMoneyText(text: string): { digits: string; currency: string } {
  const match = /^(.*\S) (\D+)$/u.exec(text);
  return {
    digits: withMinusSign(match?.[1] ?? text).replaceAll(' ', '\u00a0'),
    currency: match?.[2] ?? '',
  };
}
