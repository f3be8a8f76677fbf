import { type LikelyPassage, PER_LIKENESS } from '../../choosing/index.ts'

/** Below these, a passage has less to do with a topic than with others. */
export const LIKELY = { first: 4.5, clear: 8, further: 1.8, unwanted: 1 }
/** So near to the likeliest passage, another one is about the same. */
const SURE = 3 / 4
/** Of several that somebody wants, each is at least so near to the likeliest one. */
const ALIKE = 0.7
/** With less of its likeness, one is about something else. */
export const GUESSED = 1 / 2

export const isSurelyAbout = ({ likeness }: LikelyPassage, likeliest: LikelyPassage): boolean =>
  likeness >= Math.max(LIKELY.further, likeliest.likeness * SURE)

/** Whether the likeliest passage is so much likelier than any other that it is mostly meant */
export const isClear = ([first, next]: LikelyPassage[]): boolean =>
  first !== undefined &&
  first.likeness + (first.likeness - (next?.likeness ?? 0)) / 2 >= LIKELY.clear

/** How many stories are surely about what somebody wants, of these that may be */
export const storiesAbout = ([first, ...others]: LikelyPassage[]): number =>
  first ? 1 + others.filter(({ likeness }) => likeness >= ALIKE * first.likeness).length : 0

/** Less often than that, the likeliest one is only what comes closest. */
const MOSTLY = 0.7

/** Whether any other of these passages may as well be the one that is meant */
export function isDoubtful([first, ...others]: LikelyPassage[]): boolean {
  if (!first || first.isSaid) return false
  const chances = others.map(({ likeness }) => Math.exp(PER_LIKENESS * (likeness - first.likeness)))
  return 1 / chances.reduce((sum, each) => sum + each, 1) < MOSTLY
}
