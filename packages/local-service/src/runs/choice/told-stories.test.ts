import { expect, test } from 'vitest'

import type { HeardVideo } from '../../media/heard-video.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Brief, ToldStory } from '../brief.ts'
import { filmFor } from '../film/run-film.ts'
import { momentsFor } from './moments.ts'

const STORY = [
  'My grandmother drove a tram for thirty years.',
  'One night a wedding dress got on, and nobody was in it.',
  'She asked the dress for a ticket.',
]
const words = timedWordsOf(STORY.join(' '), 500)
const source = { mediaId: 'tram', fileName: 'Tram.mp4', durationMs: words.at(-1)!.end + 500 }
const TRAM = { source, hearing: { kind: 'heard', words } } as HeardVideo

function titleShowing(places: number[]): string {
  const ends = words.flatMap(({ text, end }) => (text.endsWith('.') ? end : []))
  const parts = places.map((at) => ({ startMs: (ends[at - 1] ?? 0) + 50, endMs: ends[at]! + 50 }))
  const told = { mediaId: 'tram', startMs: 500, endMs: ends.at(-1)!, title: '', score: null }
  const shows: ToldStory[] = [{ ...told, parts, isMeant: true }]
  const brief = { goal: 'CLIPS', request: '1 clip', outputs: 1, shows } as unknown as Brief
  return momentsFor(brief, filmFor(brief, [TRAM]))[0]!.title
}

test.each([[[0]], [[1]], [[2]], [[0, 2]]])(
  'a clip that shows only %j of its story is called after what it says',
  (places) => {
    const title = titleShowing(places)
    expect(places.some((at) => STORY[at]!.includes(title))).toBe(true)
  },
)
