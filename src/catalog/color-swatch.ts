/** In this order: "toq sariq" is orange, "sariq" alone yellow. */
const swatches: readonly (readonly [
  color: string,
  wordParts: readonly string[],
  wholeWords?: readonly string[],
])[] = [
  ['#111827', ['черн', 'чёрн', 'black', 'qora']],
  ['#FFFFFF', ['бел', 'white'], ['oq']],
  ['#DC2626', ['крас', 'red', 'qizil']],
  ['#38BDF8', ['голуб', 'sky', 'havorang']],
  ['#2563EB', ['син', 'blue', 'kok', 'moviy']],
  ['#16A34A', ['зел', 'green', 'yashil']],
  ['#F97316', ['оранж', 'orange', 'toq sariq']],
  ['#FACC15', ['жел', 'жёл', 'yellow', 'sariq']],
  ['#FB7185', ['роз', 'pink', 'pushti']],
  ['#9CA3AF', ['сер', 'gray', 'grey', 'kulrang']],
  ['#D6B98C', ['беж', 'beige', 'bej']],
  ['#8B5E34', ['корич', 'brown', 'jigarrang']],
  ['#7C3AED', ['фиолет', 'purple', 'binafsha']],
];
const unknownColor = '#D8DCE4';

/** A guess at the colour that a trader means by its name, in any of his languages. */
export function colorSwatchFor(colorText: string): string {
  const text = colorText
    .toLowerCase()
    .normalize('NFKC')
    .replace(/[ʻʼ‘’'`]/g, '');
  const words = new Set(text.match(/[\p{L}\p{N}]+/gu));
  const match = swatches.find(
    ([, wordParts, wholeWords = []]) =>
      wordParts.some((part) => text.includes(part)) || wholeWords.some((word) => words.has(word)),
  );
  return match?.[0] ?? unknownColor;
}
