import { formatSignedCount } from '../../../domain/format/numbers';
import { pieceUnitForms } from '../../../domain/text/unit-forms';
import { useLocale } from '../../../ui/LocaleProvider';
import { Money, type MoneyProps } from '../../../ui/Money';

interface PiecesProps extends Omit<MoneyProps, 'children'> {
  /** Also below nothing: two phones may have sold the same last piece. */
  children: number;
  /** For what came or went: also a plus is written. */
  signed?: boolean;
}

export function Pieces({ children: count, signed = false, ...money }: PiecesProps) {
  const { locale } = useLocale();
  const text = formatSignedCount(count, locale, pieceUnitForms);
  return <Money {...money}>{signed && count > 0 ? `+${text}` : text}</Money>;
}
