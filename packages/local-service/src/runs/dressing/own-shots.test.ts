import {
  type EditorDocument,
  readEditorDocument,
  splitItem,
  type VideoClip,
} from '@kavrix/editor-document'
import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Area } from '../../drawing/shapes.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { clipDocumentOf, DISPLAY_SIZES } from '../../projects/clip-document.ts'
import { onFrameGrid } from '../../projects/document-time.ts'
import { keepOwnShots } from './own-shots.ts'

const MEDIA = { mediaId: 'talk', fileName: 'talk.mp4', source: 'talk.mp4' } as StoredMedia
const WORDS = ['We', 'sold', 'everything'].map((text, at) => {
  return { text, start: at * 4_000, end: at * 4_000 + 900 }
})

/** These seconds of a film whose second shot begins at 5 */
function clipOf(start: number, end: number, aspect: Aspect = '9:16'): EditorDocument {
  const { width, height } = DISPLAY_SIZES[aspect]
  const cells = [{ box: [0, 0, width, height] as Area, region: [0.25, 0, 0.5, 1] as Area }]
  const shots = [0, 5_000].map((startMs) => ({ startMs, endMs: startMs + 5_000, cells }))
  const cut = { title: '', startMs: start * 1_000, endMs: end * 1_000, aspect }
  const seen = shots.filter(({ startMs, endMs }) => startMs < cut.endMs && endMs > cut.startMs)
  const document = clipDocumentOf([{ media: MEDIA, cut, shots: seen, words: WORDS }])
  return JSON.parse(JSON.stringify(document)) as EditorDocument
}

const shotsIn = ({ project }: EditorDocument) => project.timeline.layers[0]!.clips as VideoClip[]

/** Where each shot begins in its film, and how much is cut away on its left */
const framingIn = (document: EditorDocument): string[] =>
  shotsIn(readEditorDocument(document)).map(
    ({ contentInTicks, crop }) => `${contentInTicks / onFrameGrid(1_000)} ${crop!.left}`,
  )

const crop = (left: number) => ({ left, top: 0, right: 0.5 - left, bottom: 0 })

/** Of the seconds from 2 to 8, the last three are framed by hand, and the last one of them once more. */
function framedByHand() {
  const own = clipOf(2, 8)
  own.project = splitItem(own.project, 'shot-2', onFrameGrid(5_000), 'last').project
  shotsIn(own)[1]!.crop = crop(0.1)
  shotsIn(own)[2]!.crop = crop(0.4)
  return { made: clipOf(2, 8), own }
}

test.each([
  ['a shorter clip', clipOf(3, 6), ['3 0.25', '5 0.1']],
  ['a longer clip, to the end of the shot', clipOf(0, 10), ['0 0.25', '5 0.1', '7 0.4']],
  ['a clip of other moments', clipOf(8, 10), ['8 0.25']],
  ['a clip in another shape', clipOf(2, 8, '1:1'), ['2 0.25', '5 0.25']],
])('a framing made by hand is kept as far as it can be in %s', (_, next, framing) => {
  keepOwnShots(next, framedByHand())
  expect(framingIn(next)).toEqual(framing)
})

test('colours, sound and captions that somebody has changed in a shot stay in every shape', () => {
  const own = clipOf(2, 8)
  const lut = { assetId: 'film-look', intensity: 1 }
  const words = [{ text: 'SOLD', startTicks: onFrameGrid(4_000), endTicks: onFrameGrid(4_900) }]
  own.media.push({ id: 'film-look', kind: 'image', source: { type: 'url', url: 'https://a.test' } })
  Object.assign(shotsIn(own)[0]!, {
    lut,
    captioned: { words },
    audio: { assetId: 'talk', gain: 2 },
  })
  const next = clipOf(1, 7, '16:9')
  keepOwnShots(next, { made: clipOf(2, 8), own })
  const [first, second] = shotsIn(readEditorDocument(next))
  expect(first).toMatchObject({ lut, audio: { gain: 2 }, transform: { width: 1_920 } })
  expect(first!.captioned!.words!.map(({ text }) => text)).toEqual(['We', 'SOLD', 'everything'])
  expect(second).toEqual(shotsIn(clipOf(1, 7, '16:9'))[1])
})
