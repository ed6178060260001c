const notDigits = 'Введите целое число цифрами.';
const tooLarge = 'Число слишком большое для безопасной обработки.';
const notPositive = 'Количество должно быть больше нуля.';

function parseDigits(text: string, accepted: RegExp): number {
  const digits = text.trim();
  if (!accepted.test(digits)) throw new Error(notDigits);
  const value = Number(digits);
  if (!Number.isSafeInteger(value)) throw new Error(tooLarge);
  return value === 0 ? 0 : value;
}

export function parseNonNegativeInteger(text: string): number {
  return parseDigits(text, /^[0-9]+$/);
}

export function parsePositiveInteger(text: string): number {
  const value = parseNonNegativeInteger(text);
  if (value === 0) throw new Error(notPositive);
  return value;
}

export function parseOptionalPositiveInteger(text: string): number | null {
  return text.trim() === '' ? null : parsePositiveInteger(text);
}

export function parseOptionalNonNegativeInteger(text: string): number | null {
  return text.trim() === '' ? null : parseNonNegativeInteger(text);
}

export function parseSignedInteger(text: string): number {
  return parseDigits(text, /^-?[0-9]+$/);
}
