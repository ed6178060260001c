import { compareTexts } from '../../domain/format/collation';

export function compareNewestFirst(
  left: { id: string; createdAt: number },
  right: { id: string; createdAt: number },
): number {
  return right.createdAt - left.createdAt || compareTexts(left.id, right.id);
}
