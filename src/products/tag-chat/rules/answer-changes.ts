/*
 * Works out what a set of changes does to the answers and reports the difference. Changes are
 * gathered by group, changedValues computes the new list of each group under its rule, and the
 * lists before and after are compared. The given answers are left untouched.
 */
import { groupBy } from '../../../domain/collections';
import { withoutContradiction } from '../../../domain/records/product-attributes';
import {
  answerValues,
  type TagAnswerGroup,
  type TagAnswers,
  tagAnswerGroupRules,
  withAnswerValues,
} from './answers';
import type { AppliedChange } from './conversation';
import type { ChangeMode, ChangeModes } from './words/message-grammar';
import type { TagChange } from './words/parse-message';

export function mergeAnswerChanges(
  answers: TagAnswers,
  changes: readonly TagChange[],
  modes: ChangeModes,
): { answers: TagAnswers; applied: AppliedChange[] } {
  let merged = answers;
  const applied: AppliedChange[] = [];
  for (const [group, ofGroup] of groupBy(changes, (change) => change.group)) {
    const before = answerValues(answers, group);
    // The group's own mode goes before the mode for all; null leaves the choice to defaultMode.
    const after = changedValues(group, before, ofGroup, modes[group] ?? modes.all ?? null);
    const added = after.filter((value) => !before.includes(value));
    const removed = before.filter((value) => !after.includes(value));
    const adds = added.map((value) => ({ group, value, op: 'add' as const }));
    const removes = removed.map((value) => ({ group, value, op: 'remove' as const }));
    applied.push(...(tagAnswerGroupRules[group].multi ? [...adds, ...removes] : [...removes, ...adds]));
    // Without a real difference the same answers object is returned.
    if (added.length > 0 || removed.length > 0) merged = withAnswerValues(merged, group, after);
  }
  return { answers: merged, applied };
}

function changedValues(
  group: TagAnswerGroup,
  current: readonly string[],
  changes: readonly TagChange[],
  mode: ChangeMode | null,
): readonly string[] {
  const { multi, defaultMode, max } = tagAnswerGroupRules[group];
  const valuesOf = (op: TagChange['op']) =>
    changes.flatMap((change) => (change.op === op && change.value !== null ? change.value : []));
  const sets = valuesOf('set');
  const removes = valuesOf('remove');
  const isCleared = changes.some(({ op }) => op === 'clear');
  const isReplaced = sets.length > 0 && (!multi || (mode ?? defaultMode) === 'replace');
  const kept = isCleared || isReplaced ? [] : current;
  // For a single value the last one set wins, even in 'add' mode: софт, then барби gives барби.
  if (!multi) return sets.length > 0 ? sets.slice(-1) : kept.filter((value) => !removes.includes(value));
  const values = [...new Set([...kept, ...sets])].filter((value) => !removes.includes(value));
  // The last season set decides a contradiction: summer, then all-season leaves all-season. The
  // limit keeps the first values, so older details stay and the new one falls away.
  return (group === 'season' ? withoutContradiction(values, sets.at(-1)) : values).slice(0, max);
}
