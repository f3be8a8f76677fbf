import {
  type EditorDocument,
  type Effect,
  readEditorDocument,
  removeItems,
  setClipCaptioned,
  setClipEffects,
  setTransition,
  trimItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { crossFade, layoutOf, seconds } from '@kavrix/editor-document/testing'
import { expect, test } from 'vitest'

import { clipDocument, rangesOf, shot, spoken } from '../testing/hook-clips.ts'
import { mainVideoClips, rebuildToRanges, rebuildWithHook } from './index.ts'

const rebuilt = (document: EditorDocument, ...pairs: [number, number][]) =>
  readEditorDocument(rebuildWithHook(document, rangesOf(...pairs)))
const edited = (document: EditorDocument, project: EditorDocument['project']) =>
  readEditorDocument({ ...document, project })
const rowsOf = ({ project }: EditorDocument) => layoutOf(project)

test('a transition over a cut moves with what is left of it, and goes with it', () => {
  const cut = rebuilt(clipDocument({ main: [shot('a', 0, [0, 10])] }), [0, 3], [7, 10])
  const faded = edited(cut, setTransition(cut.project, 'a', crossFade(0.5)))
  const transitionsOf = (document: EditorDocument) =>
    mainVideoClips(document).map(({ transitionOut }) => transitionOut)
  expect(transitionsOf(rebuilt(faded, [0, 5], [7, 10]))).toEqual([crossFade(0.5), undefined])
  expect(transitionsOf(rebuilt(faded, [0, 3], [5, 10]))).toEqual([crossFade(0.5), undefined])
  expect(mainVideoClips(rebuilt(faded, [0, 10]))).toEqual([shot('a', 0, [0, 10])])
})

test('the other cell of a scene returns although the editor has dropped its row', () => {
  const document = clipDocument({
    main: [shot('a', 0, [0, 4]), shot('b', 4, [4, 8])],
    cells: [shot('cell', 4, [4, 8], { crop: { left: 0.2, top: 0, right: 0.2, bottom: 0 } })],
    titles: [],
  })
  const cut = rebuilt(document, [0, 4])
  const dropped = edited(cut, removeItems(cut.project, []).project)
  expect(rowsOf(dropped)).toEqual({ main: 'a 0–4' })
  expect(rowsOf(rebuilt(dropped, [0, 8]))).toEqual({ main: 'a 0–4, b 4–8', cells: 'cell 4–8' })
})

test('an effect over what is left of a scene covers the part that returns, too', () => {
  const effect: Effect = { shader: { type: 'blur', strength: 4 } }
  const over = (from: number, to: number) => [
    { effect, fromTicks: seconds(from), toTicks: seconds(to) },
  ]
  const cut = rebuilt(clipDocument({ main: [shot('a', 0, [0, 9])] }), [0, 3], [6, 9])
  const [first, second] = mainVideoClips(cut)
  const project = setClipEffects(cut.project, first!.id, over(0, 3))
  const blurred = edited(cut, setClipEffects(project, second!.id, over(6, 9)))
  expect(mainVideoClips(rebuilt(blurred, [0, 9]))).toEqual([
    shot('a', 0, [0, 9], { effects: over(0, 9) }),
  ])
})

const SPEECH = spoken('one two three four five six seven eight nine ten eleven twelve', 0)
const storedWords = SPEECH.slice(0, 6).map(({ text, startTime, endTime }) => ({
  text,
  startTicks: seconds(startTime),
  endTicks: seconds(endTime),
}))

test.each([
  ['of the transcript', {}, 'three'],
  ['of its own', { words: storedWords.with(2, { ...storedWords[2]!, text: 'THREE' }) }, 'THREE'],
])('words %s are completed when a scene has been made longer', (_, captioned, third) => {
  const start = clipDocument({ main: [shot('a', 0, [0, 3])] }, SPEECH.slice(0, 6))
  const captioning = setClipCaptioned(start.project, 'a', captioned)
  const longer = trimItem(captioning, 'a', 'end', seconds(6), () => seconds(60))
  const document = edited(start, longer.project)
  const returned = rebuildToRanges(rebuilt(document, [0, 4]), rangesOf([0, 6]), SPEECH)
  const [clip, ...others] = mainVideoClips(returned) as VideoClip[]
  const words = clip!.captioned!.words ?? returned.project.captions!.transcripts.film!
  expect(others).toEqual([])
  expect(words.map(({ text }) => text)).toEqual(
    SPEECH.map(({ text }) => (text === 'three' ? third : text)),
  )
})

test('what is taken in behind a scene at another speed begins with a whole frame', () => {
  const frame = seconds(1 / 30)
  const fast = shot('a', 0, [0, 3], { speed: 1.1, durationTicks: 85 * frame })
  const [, taken] = mainVideoClips(rebuilt(clipDocument({ main: [fast] }), [0, 6]))
  expect(taken!.contentInTicks).toBe(93 * frame)
})
