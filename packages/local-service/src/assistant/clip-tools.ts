import type { Subject } from '../requests/index.ts'
import type { Wish } from './wish.ts'

/** What people change in a result by hand; the page offers the same ones, and the editor for the rest. */
type ClipTool = 'adjust' | 'captions' | 'framing' | 'hook'

const TOOLS: Partial<Record<Subject, ClipTool>> = {
  captions: 'captions',
  given: 'captions',
  words: 'adjust',
  cut: 'adjust',
  slow: 'adjust',
  split: 'adjust',
  join: 'adjust',
  frame: 'framing',
  title: 'hook',
}

/** Whether a result has the tool for it. */
export function hasToolFor(
  subject: Subject,
  { goal, aspect, level }: Wish,
  isFilmedUpright: boolean,
): boolean {
  const [isWhole, isUpright] = [goal === 'EDIT', aspect !== '16:9' && aspect !== '1:1']
  const isDressed = level === 'advanced'
  // Only clips stand in a list in which a further one can be made.
  if (isWhole && (subject === 'split' || subject === 'join')) return false
  switch (TOOLS[subject]) {
    case 'adjust':
      return !(isWhole && isDressed)
    case 'captions':
      return !isWhole
    case 'framing':
      return isUpright && !isFilmedUpright && !(isWhole && isDressed)
    case 'hook':
      return isUpright && !isDressed
    default:
      return true
  }
}
