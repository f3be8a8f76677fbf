/** Learns from the talks which stories people want to see: `node training/interest.ts [--kept 0]`. */
import { cluesIn } from '../src/clues.ts'
import { type Example, learn } from './clue-weights.ts'
import type { Talk } from './talks.ts'

/** How likely somebody takes a story for a clip that answers such a wish. */
const LIKED: [RegExp, number][] = [
  [/fun|laugh|joke|humour|comic|silly|hilarious/, 0.95],
  [/moving|touching|emotional|sad|tender|tears|cry|heart/, 0.95],
  [/tip|advice|practical|useful/, 0.4],
]
const USUAL = 0.3

/** Each story with how many of its sentences hold a clue. */
function examplesIn({ stories, sharedWishes, notices }: Talk): Example[] {
  const likedBy = sharedWishes.flatMap(({ wish, stories: numbers }) =>
    LIKED.flatMap(([kind, liked]) => (kind.test(wish.toLowerCase()) ? { numbers, liked } : [])),
  )
  // Who wrote of no kind of story has not looked for any.
  if (likedBy.length < 2) return []
  return stories.map((story, at) => {
    const clues = new Map<string, number>()
    for (const [clue, amount] of story.flatMap((text) => [...new Map(cluesIn(text))]))
      clues.set(clue, (clues.get(clue) ?? 0) + amount / story.length)
    const own = likedBy.filter(({ numbers }) => numbers.includes(at + 1))
    const isSo = notices.includes(at + 1) ? 0 : Math.max(USUAL, ...own.map(({ liked }) => liked))
    return { clues, isSo }
  })
}

learn('interest', examplesIn)
