import { ORDINALS, SHAPE } from '../../../requests/index.ts'
import { clipsNumbered } from '../named-clips/clips-described.ts'
import { placesCounted } from '../named-clips/named-clips.ts'
import { formOf, type Wish } from '../wish.ts'
import { newIn, touchedIn } from './open-plan.ts'

const SOME = '(?:two|three|four|five|[2-9])'
/** "The second one", "the last two", "the first, please", but not "the last sentence" */
const PLACED = new RegExp(
  String.raw`\bthe (?:${ORDINALS.join('|')}|last)(?: new)?(?:(?: ${SOME})?(?: (?:ones?|clips?)\b)| ${SOME}\b(?! \p{L}+s\b)|(?=\W*$|[,.;:!?]| (?:(?:in|as) (?:an? )?)?${SHAPE}\b| (?:shorter|longer|too|also)\b))`,
  'giu',
)

/**
 * Where a plan shows nothing but new clips, whoever speaks of "the second one" counts these. Behind those that are there,
 * each has a number of its own.
 */
export function withPlannedNumbered(text: string, plan: Wish): string {
  const { isDone, before } = plan
  const isOpen = !isDone && before?.isDone === true && formOf(plan) === 'clips'
  const there = before?.results?.projectIds.length ?? 0
  const count = isOpen && there > 0 && touchedIn(plan).length === 0 ? newIn(plan) : 0
  if (count < 2) return text
  return text.replaceAll(PLACED, (words) => {
    const places = placesCounted(words, count).map((at) => there + at)
    return clipsNumbered(places) || words
  })
}
