import { expect, test } from 'vitest';
import { advanceRail, emptyRail, type RailProgress } from './rail-progress';

const railAfter = (...steps: (number | undefined)[]) => steps.reduce<RailProgress>(advanceRail, emptyRail);

test.each([
  { steps: [9], shownProgress: 9, queuePositions: [] },
  { steps: [100], shownProgress: 94, queuePositions: [0, 1, 2, 3, 4, 5, 6, 7, 8] },
  { steps: [28, undefined, 20], shownProgress: 28, queuePositions: [0, 1] },
  { steps: [12, 92], shownProgress: 92, queuePositions: [0, 0, 1, 2, 3, 4, 5, 6, 7] },
])('after $steps the rail shows $shownProgress', ({ steps, ...expected }) => {
  expect(railAfter(...steps)).toEqual(expected);
});
