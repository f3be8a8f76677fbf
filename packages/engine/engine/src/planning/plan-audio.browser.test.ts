/*
 * Checks which sounds the audio plan holds, when they play and at what gain. One helper writes
 * each planned sound as a line of seconds, so a case can set the part that is left after cutting
 * beside the span that its fade is measured over, which is not cut with it. The last test reads
 * the gains instead.
 */
import { type Composition, ticksToSeconds, type TimelineItem } from '@kavrix/editor-document'
import { audio, crossFade, group, project, seconds, video } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { planAudio } from './plan-audio.ts'
import { MADE_UP_MEDIA } from './testing/made-up-media.ts'

/** "start+length from source start, faded over start+length", in seconds. */
const soundsOf = (planned: Composition): string[] =>
  planAudio(planned, MADE_UP_MEDIA).items.map((item) => {
    const [start, length, source, fadeStart, fadeLength] = [
      item.timelineStartTicks,
      item.durationTicks,
      item.sourceStartTicks,
      item.envelopeStartTicks,
      item.envelopeDurationTicks,
    ].map(ticksToSeconds)
    return `${start}+${length} from ${source}, faded over ${fadeStart}+${fadeLength}`
  })

const song = { assetId: 'song' }
const whoosh = [
  video('a', 0, 2, {
    transitionOut: { ...crossFade(1), sound: { ...song, offsetTicks: seconds(-2) } },
  }),
  video('b', 2, 2),
]

// The first clip starts 2 seconds before its source; at a speed of 2 that passes in 1 second, so
// the sound begins at 2 with 3 left. The transition's sound would begin at -1, so it enters 1
// second into the song and stops with the project at 4.
test.for<[string, TimelineItem[], string[]]>([
  [
    'before its source',
    [audio('a', 1, 4, { contentInTicks: seconds(-2), speed: 2 })],
    ['2+3 from 0, faded over 1+4'],
  ],
  ['past its source', [audio('a', 0, 8, { speed: 2 })], ['0+5 from 0, faded over 0+8']],
  [
    'cut by its group',
    [group('g', 5, [audio('a', 0, 6)], { contentInTicks: seconds(1), durationTicks: seconds(2) })],
    ['5+2 from 1, faded over 4+6'],
  ],
  ['of a transition, cut by the project', whoosh, ['0+4 from 1, faded over -1+10']],
  [
    'of a frozen video',
    [video('a', 0, 1, { audio: song, video: { assetId: 'film', freezeTicks: 0 } })],
    [],
  ],
  ['of a video without one', [video('a', 0, 1, { audio: { assetId: 'film' } })], []],
  ['that is not open', [audio('a', 0, 1, { audio: { assetId: 'gone' } })], []],
])('a sound %s', ([, main, sounds]) => {
  expect(soundsOf(project({ main }))).toEqual(sounds)
})

test("a row's gain spares transitions, its mute does not, and hiding it silences nothing", () => {
  const planned = project({ main: [...whoosh, audio('c', 4, 1, { audio: { ...song, gain: 3 } })] })
  planned.timeline.gain = 2
  const gainsWith = (row: object): number[] => {
    const layers = [{ ...planned.timeline.layers[0]!, ...row }]
    const timeline = { ...planned.timeline, layers }
    return planAudio({ ...planned, timeline }, MADE_UP_MEDIA).items.map(({ gain }) => gain)
  }
  // The timeline's 2 times the row's 0.5 times the clip's 3 makes 3, while the transition's sound
  // keeps the plain 2. Without the row's gain the clip comes to 6.
  expect(gainsWith({ gain: 0.5 })).toEqual([2, 3])
  expect(gainsWith({ muted: true })).toEqual([])
  expect(gainsWith({ hidden: true })).toContain(6)
})
