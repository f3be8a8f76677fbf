/** Learns from the talks which stories only greet, take leave or give notice: `node training/greetings.ts [--kept 0]`. */
import { cluesTogether } from '../src/clues.ts'
import { type Example, learn } from './clue-weights.ts'
import type { Talk } from './talks.ts'

/** Talks in which nobody has marked a notice may have some all the same. */
const examplesIn = ({ stories, notices }: Talk): Example[] =>
  notices.length === 0
    ? []
    : stories.map((story, at) => ({
        clues: cluesTogether(story),
        isSo: notices.includes(at + 1) ? 1 : 0,
      }))

learn('greetings', examplesIn)
