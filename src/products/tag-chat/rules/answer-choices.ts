// What the chat offers to tap.
import type { GarmentType, Season } from '../../../domain/records/products';
import type { TagAnswerGroup } from './answers';

export const seasonChipCombos: readonly (readonly Season[])[] = [
  ['winter'],
  ['demi'],
  ['summer'],
  ['all-season'],
  ['summer', 'demi'],
  ['winter', 'demi'],
];

/** The other types follow in their own order. */
export const garmentTypeChipOrder: readonly GarmentType[] = [
  'pants',
  'jeans',
  'shorts',
  'skirt',
  'dress',
  'shirt',
  'tshirt',
  'sweater',
  'hoodie',
  'jacket',
  'coat',
  'other',
];

/** How many chips a question shows before the rest is folded away. */
export const chipCaps: Readonly<Record<Exclude<TagAnswerGroup, 'sizeGroup'>, number>> = {
  season: 6,
  garmentType: 12,
  cut: 6,
  fabric: 6,
  details: 6,
  style: 6,
  size: 4,
};
export const learnValueChipCap = 7;

/** Groups whose words the owner can teach. */
export const learnableTagGroups = ['season', 'cut', 'fabric', 'details', 'style'] as const;
export type LearnableTagGroup = (typeof learnableTagGroups)[number];

/** What an unknown word may be. */
export type TagLearnChoice = LearnableTagGroup | 'ignore';
export const learnGroupChoices: readonly TagLearnChoice[] = [...learnableTagGroups, 'ignore'];

export function isLearnableTagGroup(group: string): group is LearnableTagGroup {
  return (learnableTagGroups as readonly string[]).includes(group);
}

/** Questions that take a value of the owner's own. */
const customAnswerGroups = ['cut', 'fabric', 'style', 'size'] as const;

export function isCustomAnswerGroup(group: TagAnswerGroup): group is (typeof customAnswerGroups)[number] {
  return (customAnswerGroups as readonly string[]).includes(group);
}
export const customValueMaxLength = 60;

/** What is told of a product that has just been saved. */
export const doneLineGroups: readonly TagAnswerGroup[] = ['season', 'cut', 'fabric'];
