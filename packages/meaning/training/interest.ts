/** Learns from the talks which stories people want to see: `node training/interest.ts [--kept 0]`. */
import { readFileSync } from 'node:fs'

import { cluesIn } from '../src/clues.ts'
import { type Example, learn, storiesOf } from './clue-weights.ts'

/** How likely somebody takes a story of each kind for a clip. */
const INTERESTS = { funny: 0.95, moving: 0.95, tip: 0.4, '-': 0.3, notice: 0 }

type Kind = keyof typeof INTERESTS

const kinds = new Map(
  readFileSync(new URL('./story-kinds.txt', import.meta.url), 'utf8')
    .trimEnd()
    .split('\n')
    .map((line) => {
      const [talk = '', told = ''] = line.split(' | ')
      return [talk, told.split(', ') as Kind[]] as const
    }),
)

/** Each story with how many of its sentences hold a clue. */
const examplesIn = (talk: string): Example[] =>
  storiesOf(talk)
    .slice(0, kinds.get(talk)?.length ?? 0)
    .map((story, at) => {
      const clues = new Map<string, number>()
      for (const [clue, amount] of story.flatMap((text) => [...new Map(cluesIn(text))]))
        clues.set(clue, (clues.get(clue) ?? 0) + amount / story.length)
      return { clues, isSo: INTERESTS[kinds.get(talk)![at]!] }
    })

learn('interest', examplesIn)
