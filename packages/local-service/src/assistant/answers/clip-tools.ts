import type { Subject } from '../../requests/index.ts'
import type { Wish } from '../wish/wish.ts'

/** Whether the page has a tool by which people change this in a result; the editor is for the rest. */
export function hasToolFor(
  subject: Subject,
  { goal, aspect, level }: Wish,
  isFilmedUpright: boolean,
): boolean {
  const [isWhole, isDressed] = [goal === 'EDIT', level === 'advanced']
  const isUpright = aspect !== '16:9' && aspect !== '1:1'
  const isCuttable = !(isWhole && isDressed)
  if (subject === 'frame') return isUpright && !isFilmedUpright && isCuttable
  if (subject === 'title') return isUpright && !isDressed
  if (['words', 'cut', 'slow'].includes(subject)) return isCuttable
  // Only clips stand in a list in which a further one can be made.
  return !(isWhole && ['captions', 'given', 'split', 'join'].includes(subject))
}
