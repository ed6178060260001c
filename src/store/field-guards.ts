/** Lengths are counted in UTF-16 code units, as text fields of the browser count them. */
export function assertMaxLength(value: string | null | undefined, max: number, label: string): void {
  if (value && value.length > max) {
    throw new Error(`Максимальная длина поля «${label}» — ${max} символов.`);
  }
}

export function assertRequiredField(value: string | null | undefined, label: string): void {
  if (!value?.trim()) {
    throw new Error(`Заполните поле «${label}».`);
  }
}
