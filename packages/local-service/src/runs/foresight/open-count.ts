/*
 * Settles how many clips an open order gets before it is planned. Counts in the request go first,
 * then its wording, and only a request for several things has the films searched.
 */
import type { Meanings } from '../../meaning/likely-passages.ts'
import { askedOf } from '../../requests/index.ts'
import { type Brief, clipsThat } from '../brief.ts'
import { storiesAbout } from '../film/likeness.ts'
import { meantPassagesOf } from '../film/meant-passages.ts'
import { filmFor } from '../film/run-film.ts'
import type { Known } from './fitted-plan.ts'

/** "Every story where…", "the funny bits" */
const SEVERAL =
  /^.*\b(?:all|every\w*|any|clips|shorts|reels|videos|bits|parts|scenes|stories|moments|ones|times)\b/i

/** Where nobody has said how many, each thing has a clip, or as many as are surely about it. */
export async function withCount(brief: Brief, known: Known, meanings: Meanings): Promise<Brief> {
  const { wanted, isSummary } = askedOf(brief.request)
  const isOpen =
    brief.isCountOpen &&
    !brief.isForeseen &&
    wanted.length > 0 &&
    brief.goal === 'CLIPS' &&
    !isSummary
  if (!isOpen || clipsThat(brief, 'changed').length > 0) return brief
  const named = wanted.filter(({ like }) => !like)
  // A topic without a count, or with 0, adds one: counts of 3 and none make 4.
  const each = named.reduce((sum, { count = 1 }) => sum + Math.max(1, count), 0)
  if (each > 1) return { ...brief, outputs: each }
  if (!SEVERAL.test(brief.request)) return { ...brief, outputs: 1 }
  const film = filmFor(brief, known.videos, known)
  const stories = storiesAbout((await meantPassagesOf(brief, film, meanings)).wanted)
  // The brief's own outputs are the ceiling: with 5, eight stories give 5 and none gives 1.
  return { ...brief, outputs: Math.max(1, Math.min(brief.outputs, stories)) }
}
