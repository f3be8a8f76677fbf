/** Learns from the talks which stories people want to see: `node training/interest.ts [--kept 0]`. */
import { cluesTogether } from '../src/clues.ts'
import { type Example, learn } from './clue-weights.ts'
import type { Talk } from './talks.ts'

/** How likely somebody takes a story for a clip that answers such a wish. */
const LIKED: [RegExp, number][] = [
  [/fun|laugh|joke|humour|comic|silly|hilarious/, 0.95],
  [/moving|touching|emotional|sad|tender|tears|cry|heart/, 0.95],
  [/tip|advice|practical|useful/, 0.4],
]
const USUAL = 0.3

function examplesIn({ stories, sharedWishes, notices }: Talk): Example[] {
  const likedBy = sharedWishes.flatMap(({ wish, stories: numbers }) =>
    LIKED.flatMap(([kind, liked]) => (kind.test(wish.toLowerCase()) ? { numbers, liked } : [])),
  )
  // Who wrote of no kind of story has not looked for any.
  if (likedBy.length < 2) return []
  return stories.map((story, at) => {
    const own = likedBy.filter(({ numbers }) => numbers.includes(at + 1))
    const isSo = notices.includes(at + 1) ? 0 : Math.max(USUAL, ...own.map(({ liked }) => liked))
    return { clues: cluesTogether(story), isSo }
  })
}

learn('interest', examplesIn)
