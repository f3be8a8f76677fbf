import type { Reading } from '../../../requests/index.ts'
import { wantsOthers } from '../wish.ts'

/** "Put the sister back in" wants something said, and "make it new, and throw the old one out" something new. */
const NAMING = new Set(['wanted', 'from', 'further'])

/**
 * Whether a message takes whole clips out, or wants them back, and nothing else: nothing that is said in one
 * is cut by it, and nothing made anew.
 */
export const isOfWholeClips = ({ acts, subjects, passages }: Reading): boolean =>
  subjects.length > 0 &&
  subjects.every((each) => each === 'delete' || each === 'back') &&
  !wantsOthers({ acts }) &&
  !passages.some(({ mark }) => NAMING.has(mark))
