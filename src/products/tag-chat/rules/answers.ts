/*
 * Defines what can be known about a product and lets each group be handled as a list of strings,
 * whether it stores a list or a single value. answerValues reads a group as such a list, and
 * withAnswerValues writes one back into a new object in the form that the field needs. Between the
 * two, mergeAnswerChanges applies tagAnswerGroupRules. questionsFor then tells which groups are
 * worth asking about.
 */
import {
  type AttributeGroup,
  attributeGroups,
  garmentTypeValues,
  productSeasonValues,
} from '../../../catalog/attributes/product-attributes';
import { type GarmentType, maxSizeRunsPerProduct, type Season } from '../../../domain/records/products';
import type { ChangeMode } from './words/message-grammar';

export type TagAnswerGroup = AttributeGroup;
export const tagAnswerGroups = attributeGroups;

/** What is known about one product. Answers are replaced as a whole, never changed in place. */
export interface TagAnswers {
  readonly season: readonly Season[];
  readonly garmentType: GarmentType | null;
  readonly cut: string | null;
  readonly fabric: string | null;
  readonly details: readonly string[];
  readonly style: string | null;
  readonly size: readonly string[];
  readonly sizeGroup: string | null;
}

export const emptyTagAnswers: TagAnswers = {
  season: [],
  garmentType: null,
  cut: null,
  fabric: null,
  details: [],
  style: null,
  size: [],
  sizeGroup: null,
};

interface TagAnswerGroupRule {
  /** The group holds a list. */
  multi: boolean;
  /** When the message itself doesn't say. */
  defaultMode: ChangeMode;
  /**
   * The largest number of values that a merge keeps, counted from the front.
   */
  max: number;
}

const oneValue: TagAnswerGroupRule = { multi: false, defaultMode: 'replace', max: 1 };

export const tagAnswerGroupRules: Readonly<Record<TagAnswerGroup, TagAnswerGroupRule>> = {
  season: { multi: true, defaultMode: 'replace', max: 4 },
  garmentType: oneValue,
  cut: oneValue,
  fabric: oneValue,
  details: { multi: true, defaultMode: 'add', max: 5 },
  style: oneValue,
  size: { multi: true, defaultMode: 'replace', max: maxSizeRunsPerProduct },
  sizeGroup: oneValue,
};

export function isSeason(value: string): value is Season {
  return (productSeasonValues as readonly string[]).includes(value);
}

export function isGarmentType(value: string): value is GarmentType {
  return (garmentTypeValues as readonly string[]).includes(value);
}

export function answerValues(answers: TagAnswers, group: TagAnswerGroup): readonly string[] {
  const value = answers[group];
  if (typeof value !== 'string') return value ?? [];
  // An empty string counts as no answer, just as null does, so isAnswerEmpty is true for both.
  return value === '' ? [] : [value];
}

export function isAnswerEmpty(answers: TagAnswers, group: TagAnswerGroup): boolean {
  return answerValues(answers, group).length === 0;
}

/** A group that holds one value takes the first. */
export function withAnswerValues(
  answers: TagAnswers,
  group: TagAnswerGroup,
  values: readonly string[],
): TagAnswers {
  switch (group) {
    case 'season':
      // Strings that are no known season are dropped without notice.
      return { ...answers, season: values.filter(isSeason) };
    case 'garmentType':
      // Takes the first known type, not simply the first value; with none the answer becomes null.
      return { ...answers, garmentType: values.find(isGarmentType) ?? null };
    case 'details':
    case 'size':
      // The list is stored as given. The limit in max is not applied here but in
      // mergeAnswerChanges.
      return { ...answers, [group]: values };
    default:
      // An empty list clears the answer to null.
      return { ...answers, [group]: values[0] ?? null };
  }
}

/** Style and size group are never asked for: they come with the name, with typed text or with a copy. */
export const tagQuestionOrder: readonly TagAnswerGroup[] = [
  'season',
  'garmentType',
  'cut',
  'fabric',
  'details',
  'size',
];

/**
 * Size group is left out because the size row shows it.
 */
export const tagSummaryOrder: readonly TagAnswerGroup[] = [
  'season',
  'garmentType',
  'cut',
  'fabric',
  'details',
  'style',
  'size',
];

const cutGarmentTypes: readonly GarmentType[] = ['pants', 'jeans', 'shorts'];

/** Only trousers are told apart by their cut. */
export function cutApplies({ garmentType }: Pick<TagAnswers, 'garmentType'>): boolean {
  // While the type is unknown the cut still applies, so it stays among the questions until a type
  // such as dress rules it out.
  return garmentType === null || cutGarmentTypes.includes(garmentType);
}

export function questionsFor(answers: TagAnswers): TagAnswerGroup[] {
  // Answered groups are still in this list; nextQuestions removes them. For a dress it gives
  // season, garmentType, fabric, details and size.
  return tagQuestionOrder.filter((group) => group !== 'cut' || cutApplies(answers));
}
