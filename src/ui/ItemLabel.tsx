import { Fragment } from 'react';

/** «2512 Классик / Чёрный / 2XL-5XL» breaks between its parts: a size is not torn at its hyphen. */
export function ItemLabel({ children }: { children: string }) {
  const parts = children.split(' / ');
  return parts.map((part, index) => (
    // biome-ignore lint/suspicious/noArrayIndexKey: the parts of one text never move
    <Fragment key={index}>
      {index > 0 && ' '}
      <span className="inline-block max-w-full">{index < parts.length - 1 ? `${part} /` : part}</span>
    </Fragment>
  ));
}
