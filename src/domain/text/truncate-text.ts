/** Lengths are counted as text fields of the browser count them. An emoji at the limit goes whole: half of one is no valid text. */
export function truncateText(text: string, max: number): string {
  return text.length > max ? text.slice(0, max).replace(/[\uD800-\uDBFF]$/, '') : text;
}
