import { expect, test } from 'vitest'

import type { Brief } from '../../conversations/brief.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { Hearing } from '../../media/transcripts.ts'
import { unheardWishOf } from './unheard-wishes.ts'

const filmOf = (name: string, hearing: Hearing): HeardVideo => ({
  source: { mediaId: name, fileName: `${name}.mp4`, durationMs: 60_000 } as StoredMedia,
  hearing,
})
const CONCERT = filmOf('concert', { kind: 'silent' })
const GERMAN = filmOf('Bergtour', { kind: 'unknown-language' })
const TALK = filmOf('talk', { kind: 'heard', words: timedWordsOf('I bake at night.', 0) })

test.each<[Brief['goal'], string, number, HeardVideo[], string | undefined, string[]]>([
  [
    'CLIPS',
    'Make a clip of the drum solo',
    1,
    [CONCERT],
    'the drum solo',
    ['1 clip', 'Edit it into one video'],
  ],
  [
    'CLIPS',
    '2 clips about the cheese',
    2,
    [GERMAN],
    'the cheese',
    ['2 clips', 'Edit it into one video'],
  ],
  [
    'CLIPS',
    '3 clips, one of them about the cheese',
    3,
    [GERMAN, CONCERT],
    'the cheese',
    ['3 clips', 'One film of all 2'],
  ],
  ['EDIT', 'cut out the pauses', 1, [GERMAN], 'the pauses', ['Edit it into one video', '1 clip']],
  ['CLIPS', '3 clips', 3, [CONCERT], undefined, []],
  ['CLIPS', '1 clip from 0:10 to 0:20', 1, [CONCERT], undefined, []],
  ['CLIPS', '2 clips about the concert', 2, [CONCERT], undefined, []],
  ['CLIPS', '2 clips of our summer party', 2, [GERMAN], undefined, []],
  ['CLIPS', '1 clip with my logo', 1, [CONCERT], undefined, []],
  ['EDIT', 'Edit the whole video', 1, [GERMAN], undefined, []],
  ['CLIPS', '1 clip about the cheese', 1, [TALK, GERMAN], undefined, []],
])(
  '%s, "%s": what only words tell is not sold where none are understood',
  (goal, request, outputs, videos, topic, replies) => {
    const found = unheardWishOf({ goal, request, outputs } as Brief, videos)
    const { options } = (found?.card ?? { options: [] }) as { options: { reply: string }[] }
    expect(options.map(({ reply }) => reply)).toEqual(replies)
    if (topic) expect(found!.text).toContain(`I can't find ${topic} by what is said.`)
  },
)

test('clips that are there are changed, whatever they were once asked for', () => {
  const clips = [{ projectId: 'a', becomes: 'changed' }]
  const brief = { goal: 'CLIPS', request: '1 clip about the cheese', outputs: 1, clips } as Brief
  expect(unheardWishOf(brief, [GERMAN])).toBeUndefined()
})
