import {
  type EditorDocument,
  readEditorDocument,
  setItemSpeed,
  splitItem,
  type TimelineItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { audio, image, layoutOf, text } from '@kavrix/editor-document/testing'
import type { Aspect } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { Area } from '../../drawing/shapes.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { clipDocumentOf, DISPLAY_SIZES } from '../../projects/clip-document.ts'
import { onFrameGrid } from '../../projects/document-time.ts'
import { ownClipAs } from './own-clip.ts'

const MEDIA = { mediaId: 'talk', fileName: 'talk.mp4', source: 'talk.mp4' } as StoredMedia
const WORDS = ['We', 'sold', 'everything'].map((text, at) => {
  return { text, start: at * 4_000, end: at * 4_000 + 900 }
})

/** One stretch after the other of a film whose second shot begins at 5, in seconds */
function clipOfAll(
  stretches: [start: number, end: number, media?: StoredMedia][],
  aspect: Aspect = '9:16',
) {
  const { width, height } = DISPLAY_SIZES[aspect]
  const cells = [{ box: [0, 0, width, height] as Area, region: [0.25, 0, 0.5, 1] as Area }]
  const shots = [0, 5_000].map((startMs) => ({ startMs, endMs: startMs + 5_000, cells }))
  const parts = stretches.map(([start, end, media = MEDIA]) => {
    const cut = { title: '', startMs: start * 1_000, endMs: end * 1_000, aspect }
    const seen = shots.filter(({ startMs, endMs }) => startMs < cut.endMs && endMs > cut.startMs)
    return { media, cut, shots: seen, words: WORDS }
  })
  const [first, ...others] = parts
  return JSON.parse(JSON.stringify(clipDocumentOf([first!, ...others]))) as EditorDocument
}
const clipOf = (start: number, end: number, aspect?: Aspect): EditorDocument =>
  clipOfAll([[start, end]], aspect)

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
  [
    'one with an earlier part behind it',
    clipOfAll([
      [2, 8],
      [0, 1],
    ]),
    ['2 0.25', '5 0.1', '7 0.4', '0 0.25'],
  ],
  ['a clip in another shape', clipOf(2, 8, '1:1'), ['2 0.25', '5 0.25', '7 0.25']],
])('a framing made by hand is kept as far as it can be in %s', (_, next, framing) => {
  const clip = ownClipAs(next, framedByHand())
  expect(framingIn(clip)).toEqual(framing)
})

test('the parts of a clip stand as they are chosen, unless somebody has put its shots in an order of their own', () => {
  const [made, next] = [
    clipOfAll([
      [2, 4],
      [6, 8],
    ]),
    clipOfAll([
      [6, 8],
      [2, 4],
    ]),
  ]
  const own = framedByHand().own
  const cut = { made, own: ownClipAs(made, { made: clipOf(2, 8), own }) }
  const startsIn = (clip: EditorDocument) => framingIn(clip).map((shot) => Number(shot[0]))
  expect([cut.own, ownClipAs(next, cut)].map(startsIn)).toEqual([
    [2, 6, 7],
    [6, 7, 2],
  ])
  const moved = { made: next, own: cut.own }
  expect(startsIn(ownClipAs(next, moved))).toEqual([2, 6, 7])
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
  const clip = ownClipAs(next, { made: clipOf(2, 8), own })
  const [first, second] = shotsIn(readEditorDocument(clip))
  expect(first).toMatchObject({ lut, audio: { gain: 2 }, transform: { width: 1_920 } })
  expect(first!.captioned!.words!.map(({ text }) => text)).toEqual(['We', 'SOLD', 'everything'])
  expect(second).toEqual(shotsIn(clipOf(1, 7, '16:9'))[1])
})

const over = (document: EditorDocument, rows: Record<string, TimelineItem>): EditorDocument => {
  const { layers } = document.project.timeline
  layers.push(...Object.entries(rows).map(([id, item]) => ({ id, clips: [item] })))
  for (const kind of ['audio', 'image'] as const) {
    const id = kind === 'audio' ? 'song' : 'picture'
    document.media.push({ id, kind, source: { type: 'url', url: `https://media.test/${id}` } })
  }
  return document
}

const HALF = { transform: { x: 540, y: 480, width: 540, height: 960 } }
const WHOLE = { transform: { x: 540, y: 960, width: 1_080, height: 1_920 } }

/** What is seen and heard over the film, as "id from–to" in seconds */
function layoutOver(document: EditorDocument): string {
  const {
    main: _main,
    'brolls-parked': _parked,
    ...rows
  } = layoutOf(readEditorDocument(document).project)
  return Object.values(rows).filter(Boolean).join(', ')
}

test.each([
  ['a shorter clip', clipOf(2, 5), 'song 0–3, note 1–2'],
  ['a longer clip', clipOf(0, 10), 'song 0–10, note 1–2, broll-dog 5.5–6.5'],
  ['a later clip', clipOf(4, 10), 'song 0–6, note 1–2, broll-dog 1.5–2.5'],
  ['a square clip', clipOf(2, 8, '1:1'), 'song 0–6, note 1–2, broll-dog 3.5–4.5'],
])('music, texts and pictures that somebody has put into a clip are in %s', (_, next, layout) => {
  const own = over(clipOf(2, 8), {
    music: audio('song', 0, 6),
    notes: text('note', 1, 1, HALF),
    brolls: image('broll-dog', 3.5, 1, WHOLE),
  })
  expect(layoutOver(ownClipAs(next, { made: clipOf(2, 8), own }))).toBe(layout)
})

test('a picture that somebody has taken away stays away, and a new one comes', () => {
  const logo = { logo: image('logo', 3, 3, { ...HALF, image: { assetId: 'film-look' } }) }
  const next = over(clipOf(2, 7), { ...logo, brolls: image('broll-cat', 1, 1, WHOLE) })
  const made = over(clipOf(2, 8), logo)
  expect(layoutOver(ownClipAs(next, { made, own: clipOf(2, 8) }))).toBe('broll-cat 1–2')
})

test('a shot plays at the speed that somebody has given it', () => {
  const own = clipOf(2, 8)
  own.project = setItemSpeed(own.project, 'shot-1', 2).project
  const clip = ownClipAs(clipOf(2, 7), { made: clipOf(2, 8), own })
  expect(layoutOf(clip.project).main).toBe('shot-1 0–1.5, shot-2 1.5–3.5')
})

test('what comes from another film stands where it is wanted, and all that was changed by hand stays', () => {
  const trip = { ...MEDIA, mediaId: 'trip' }
  const filmOf = (clip: EditorDocument) =>
    shotsIn(readEditorDocument(clip)).map(
      ({ video, contentInTicks, crop }) =>
        `${video.assetId} ${contentInTicks / onFrameGrid(1_000)} ${crop!.left}`,
    )
  const { made, own } = framedByHand()
  const hand = ['talk 2 0.25', 'talk 5 0.1', 'talk 7 0.4']
  const behind = clipOfAll([
    [2, 8],
    [0, 2, trip],
  ])
  const plain = structuredClone(behind)
  const clip = ownClipAs(behind, { made, own: over(own, { music: audio('song', 0, 6) }) })
  expect(filmOf(clip)).toEqual([...hand, 'trip 0 0.25'])
  expect(layoutOver(clip)).toBe('song 0–8')
  expect(Object.keys(clip.project.captions!.transcripts)).toEqual(['talk', 'trip'])

  // From then on, too
  const before = clipOfAll([
    [0, 2, trip],
    [2, 8],
  ])
  const moved = ownClipAs(structuredClone(before), { made: plain, own: clip })
  expect(filmOf(moved)).toEqual(['trip 0 0.25', ...hand])
  expect(filmOf(ownClipAs(clipOf(2, 8), { made: before, own: moved }))).toEqual(hand)
})
