import {
  type HiddenTagOptions,
  maxTagOptionsPerGroup,
  type TagOptionChange,
} from '../../domain/records/app-settings';

/** When a list is full, the value that was hidden longest ago is offered again. */
export function toggleHiddenTagOption(
  options: HiddenTagOptions,
  { group, value, hidden }: TagOptionChange,
): HiddenTagOptions {
  const others = (options[group] as readonly string[]).filter((option) => option !== value);
  return { ...options, [group]: hidden ? [...others, value].slice(-maxTagOptionsPerGroup) : others };
}
