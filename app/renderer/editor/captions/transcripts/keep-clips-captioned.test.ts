/*
 * Runs keepClipsCaptioned on a real document store with one clip and a replaceable source of
 * words. The tests pull the clip's end outwards and compare the words that fall within it, before
 * and after the source has answered. Undo, corrected words and a failed reading are covered as
 * well.
 */
import {
  type CaptionWord,
  createEditorDocumentStore,
  type ProjectEdit,
  setCaptionWords,
  trimItem,
  type VideoClip,
} from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'
import { expect, test, vi } from 'vitest'

import { captionWordsOf } from '../phrases/index.ts'
import { keepClipsCaptioned } from './keep-clips-captioned.ts'

/** A word in each second */
const TALK = Array.from({ length: 200 }, (_, at) => ({
  text: String(at),
  startTicks: seconds(at),
  endTicks: seconds(at + 0.8),
}))

/** A clip of the seconds from 10 to 14, of which the project knows the words, and two more. */
function openClip(wordsIn = async (): Promise<CaptionWord[]> => TALK) {
  // The clip shows 10 to 14 s of the film, while the transcript holds words 8 to 15, two beyond
  // either edge.
  const clip = video('a', 0, 4, { contentInTicks: seconds(10), captioned: {} })
  const store = createEditorDocumentStore({
    format: 'kavrix-editor',
    version: 1,
    project: project({ main: [clip] }, { captions: captions({ film: TALK.slice(8, 16) }) }),
    media: [{ id: 'film', kind: 'video', source: { type: 'url', url: '/film' } }],
  })
  const hear = vi.fn(wordsIn)
  keepClipsCaptioned({ store, wordsIn: hear })
  const shown = () => {
    const { project } = store.getSnapshot().document
    const clip = project.timeline.layers[0]!.clips[0] as VideoClip
    const end = clip.contentInTicks + clip.durationTicks
    return captionWordsOf(project, clip)
      .filter(({ startTicks }) => clip.contentInTicks <= startTicks && startTicks < end)
      .map(({ text }) => text)
  }
  return { store, hear, shown }
}

/**
 * The end is given in seconds of the film. As the clip starts at 10 s there, `pullEndTo(20)` trims
 * its end to 10 s on the timeline.
 */
const pullEndTo =
  (end: number): ProjectEdit =>
  (from) =>
    trimItem(from, 'a', 'end', seconds(end - 10), () => seconds(200))

const numbersTo = (end: number) => Array.from({ length: end - 10 }, (_, at) => String(at + 10))

test('what a longer clip lets people hear is captioned, without a step of its own', async () => {
  const reading = Promise.withResolvers<CaptionWord[]>()
  // The answer is held back, so that the test decides when the words arrive.
  const { store, hear, shown } = openClip(() => reading.promise)
  expect(hear).not.toHaveBeenCalled()
  store.apply(pullEndTo(20))
  // Until the answer comes, only the known words up to 15 can show, though the clip reaches 20 s.
  expect(shown()).toEqual(numbersTo(16))

  // The words come while the edge is being pulled on.
  store.draft(pullEndTo(25))
  reading.resolve(TALK)
  await vi.waitFor(() => expect(shown()).toEqual(numbersTo(20)))
  expect(store.getDraft()).toBeDefined()
  store.apply(pullEndTo(150))
  // No waiting here: the whole talk was kept from the first reading, so the words are there at
  // once and the source isn't asked again.
  expect(shown()).toEqual(numbersTo(150))
  expect(hear).toHaveBeenCalledTimes(1)

  // Two edits, two undos: had the added words made a step, `canUndo` would still be true.
  store.undo()
  store.undo()
  expect(shown()).toEqual(numbersTo(14))
  expect(store.getSnapshot().canUndo).toBe(false)
  store.redo()
  expect(shown()).toEqual(numbersTo(20))
})

test('corrected words and deleted ones stay as they are', async () => {
  const { store, shown } = openClip()
  store.apply((from) => {
    // The clip's own words are 8 to 12, so 13 to 15 count as deleted. The expected list therefore
    // goes from 12 straight to 16.
    const corrected = TALK.slice(8, 13).map((word) => ({ ...word, text: `${word.text}!` }))
    return { project: setCaptionWords(from, 'a', corrected), dropped: [] }
  })
  store.apply(pullEndTo(100))
  const expected = ['10!', '11!', '12!', ...numbersTo(100).slice(6)]
  await vi.waitFor(() => expect(shown()).toEqual(expected))
})

test('words that could not be read are asked for again at the next edit', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const answers = [Promise.reject(new Error('offline')), Promise.resolve(TALK)]
  const { store, shown } = openClip(() => answers.shift()!)
  store.apply(pullEndTo(20))
  // While a reading runs, its medium counts as asked for. An edit made before the failure is dealt
  // with would start no second reading.
  await vi.waitFor(() => expect(logged).toHaveBeenCalled())
  store.apply(pullEndTo(21))
  await vi.waitFor(() => expect(shown()).toEqual(numbersTo(21)))
  logged.mockRestore()
})
