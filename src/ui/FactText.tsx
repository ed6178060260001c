// Texts of several parts, whose lines break between the parts: a size run or an amount stays whole, and only a part that
// is longer than the line breaks inside.
import { Fragment } from 'react';
import { MoneyText } from './Money';

/** «Рубашки · Чёрный · 2XL-5XL» */
export function FactText({ children }: { children: string }) {
  return <WholeParts text={children} mark="·" />;
}

/** «2512 Классик / Чёрный / 2XL-5XL» */
export function ItemLabel({ children }: { children: string }) {
  return <WholeParts text={children} mark="/" />;
}

function WholeParts({ text, mark }: { text: string; mark: string }) {
  const parts = text.split(` ${mark} `);
  return parts.map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text never move
    <Fragment key={index}>
      {index > 0 && ' '}
      <span className="inline-block max-w-full">
        <MoneyText>{part}</MoneyText>
        {index < parts.length - 1 && ` ${mark}`}
      </span>
    </Fragment>
  ));
}
