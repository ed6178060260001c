// Facts parted by dots, «Рубашки · Чёрный · 2XL-5XL». A line breaks after a dot, so that a size run or an amount stays
// whole; only a fact that is longer than the line breaks inside.
import { Fragment } from 'react';
import { MoneyText } from './Money';

export function FactText({ children }: { children: string }) {
  const facts = children.split(' · ');
  return facts.map((fact, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the facts of one text never move
    <Fragment key={index}>
      <span className="inline-block max-w-full">
        <MoneyText>{fact}</MoneyText>
        {index < facts.length - 1 && ' ·'}
      </span>{' '}
    </Fragment>
  ));
}
