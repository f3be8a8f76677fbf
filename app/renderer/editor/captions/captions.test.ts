/*
 * Exercises the caption edits as functions that take words or a composition and return changed
 * ones. The first group covers the timing and numbering of words, the second the settings that a
 * project and its clips share. Helpers shorten words to strings and fetch a clip's own overrides,
 * so that expectations show what is stored on the clip and not what it inherits.
 */
import type { CaptionWord, Composition, MediaReference } from '@kavrix/editor-document'
import { captions, project, seconds, video } from '@kavrix/editor-document/testing'
import { describe, expect, test } from 'vitest'

import {
  alignTypedCaptionText,
  captionWordsOf,
  deleteSelectedCaption,
  mergePhrases,
  nearestCutWord,
  retimePhrase,
  splitPhrase,
} from './phrases/index.ts'
import {
  addCaptionTranscript,
  applyCaptionStyle,
  captionAtTime,
  captionSources,
  captionsVisible,
  findVideoClip,
  patchCaptionSetting,
  setCaptionsVisible,
} from './settings/index.ts'

/** One second for each word. */
const spoken = (text: string): CaptionWord[] =>
  text.split(' ').map((text, at) => ({ text, startTicks: seconds(at), endTicks: seconds(at + 1) }))

/**
 * Gives `bb@1|` for a word that starts at 1 second and ends its line.
 */
const timesOf = (words: CaptionWord[]) =>
  words
    .map(
      ({ text, startTicks, lineBreak }) =>
        `${text}@${startTicks / seconds(1)}${lineBreak ? '|' : ''}`,
    )
    .join(' ')

const overrideOf = (edited: Composition, id: string) => findVideoClip(edited, id).clip.captioned

describe('phrases', () => {
  // The phrase is the first three of four words, so `next@3` shows that its neighbour stays put.
  // In `a bb c dd` the number of words changes, and 3 seconds are shared among 6 letters, half a
  // second for each. In `bb cc dd` the number is the same: `bb` and `cc` keep their starts, and
  // `dd`, which replaces nothing, takes the second half of the time of `cc`.
  test.each([
    ['aa longer cc', 'aa@0 longer@1 cc@2 next@3'],
    ['aa bb\r\n\n cc', 'aa@0 bb@1| cc@2 next@3'],
    ['a bb c dd', 'a@0 bb@0.5 c@1.5 dd@2 next@3'],
    ['bb cc dd', 'bb@1 cc@2 dd@2.5 next@3'],
    ['zz aa bb', 'zz@0 aa@0.5 bb@1 next@3'],
    [' \n ', 'next@3'],
  ])('typing %j gives %s', (typed, expected) => {
    expect(timesOf(alignTypedCaptionText(spoken('aa bb cc next'), 0, 3, typed))).toBe(expected)
  })

  test('capitals count as the same word under an upper-case style', () => {
    // The times prove the match: compared letter for letter, both words would be one stretch
    // shared by length, and `HELLO` would start at a third of a second.
    const typed = alignTypedCaptionText(spoken('a hello'), 0, 2, 'A HELLO', 'uppercase')
    expect(timesOf(typed)).toBe('A@0 HELLO@1')
  })

  test('retiming stretches the words, never below a tenth of a second', () => {
    expect(timesOf(retimePhrase(spoken('a b c'), 0, 2, 0, seconds(1)))).toBe('a@0 b@0.5 c@2')
    // An end of one tick asks for almost no time, so the phrase gets the minimum of 0.1 seconds,
    // and its second word starts halfway.
    expect(timesOf(retimePhrase(spoken('a b c'), 0, 2, 0, 1))).toBe('a@0 b@0.05 c@2')
  })

  test('splitting and merging give numbers that no neighbour has', () => {
    // Only the last word has a number, 7. A cut at 1.5 seconds is equally far from `b` and `c`,
    // and the earlier one wins. The two parts become 8 and 9, since both must differ from 7 and
    // from each other, and the merge then takes 10 for its whole range, the word with 7 included.
    const words = spoken('a b c d').map((word, at) => (at === 3 ? { ...word, phrase: 7 } : word))
    const split = splitPhrase(words, 0, 3, nearestCutWord(words, 0, 3, seconds(1.5)))
    expect(split.map(({ phrase }) => phrase)).toEqual([8, 9, 9, 7])
    expect(mergePhrases(split, 1, 3).map(({ phrase }) => phrase)).toEqual([8, 10, 10, 10])
    // A cut at 3 lies behind the phrase's last word and would leave the second part empty.
    expect(() => splitPhrase(words, 0, 3, 3)).toThrow('between two of its words')
  })
})

describe('settings', () => {
  const { style, layout } = captions()
  const own = { style: { fill: '#ff0000' }, placement: { x: 0.1, y: 0.2, scaleX: 3, scaleY: 3 } }
  // The two clips stand for both cases: `a` has an empty override and inherits everything, `b` has
  // a style and a placement of its own.
  const captioned = project(
    { main: [video('a', 0, 2, { captioned: {} })], top: [video('b', 5, 2, { captioned: own })] },
    { captions: captions({ film: spoken('one two three') }) },
  )

  test('a transcript places the captions of other rows on their clip, in their own language', () => {
    // The box covers the upper left quarter of the display, so its centre is at 0.25 across, and
    // 85% down its 540 pixels is 459 of 1080, or 0.425.
    const transform = { x: 480, y: 270, width: 960, height: 540 }
    const bare = project({ main: [video('a', 0, 2)], top: [video('b', 0, 2, { transform })] })
    const transcript = { assetId: 'film', words: spoken('hi'), style: { style, layout, scale: 2 } }
    const first = addCaptionTranscript(bare, { ...transcript, locale: 'en', clipIds: ['a'] })
    const second = addCaptionTranscript(first, { ...transcript, locale: 'fr', clipIds: ['b'] })

    expect(second.captions).toMatchObject({
      locale: 'en',
      placement: { x: 0.5, y: 0.85, scaleX: 2 },
    })
    expect(overrideOf(second, 'a')).toEqual({})
    expect(overrideOf(second, 'b')).toMatchObject({
      locale: 'fr',
      placement: { x: 0.25, y: 0.425 },
    })
  })

  test('another part of a captioned film gets captions; those that are there stay', () => {
    const rows = { main: [video('a', 0, 2, { captioned: own }), video('b', 2, 2)] }
    // The stored word differs from the one in the new transcript, which shows that a correction
    // survives while the words after it are added.
    const corrected = project(rows, { captions: captions({ film: spoken('won') }) })
    const transcript = { assetId: 'film', words: spoken('one two'), style: { style, layout } }
    const added = addCaptionTranscript(corrected, {
      ...transcript,
      locale: 'en',
      clipIds: ['a', 'b'],
    })
    expect(timesOf(added.captions!.transcripts.film!)).toBe('won@0 two@1')
    // Clip `b` is in the main row and so gets no placement, but it does get a locale, because the
    // project's captions are in another one.
    expect([overrideOf(added, 'a'), overrideOf(added, 'b')]).toEqual([own, { locale: 'en' }])
  })

  test('a style for all takes over own styles and keeps own places', () => {
    // A scale of 1 is stored as no scale at all, so the 3 of the clip's own placement disappears
    // and its position remains. The strict comparison also rules out a `style` key left with an
    // undefined value.
    const styled = applyCaptionStyle(captioned, { style, layout, scale: 1 }, { kind: 'all' })
    expect(overrideOf(styled, 'b')).toStrictEqual({ placement: { x: 0.1, y: 0.2 } })
  })

  test('a patch merges into the section in force and removes what is unset', () => {
    // The clip had no style of its own, so the patch starts from the inherited one and stores the
    // full result on the clip.
    const one = patchCaptionSetting(captioned, { kind: 'clip', clipId: 'a' }, 'style', {
      fontSize: 9,
    })
    expect(overrideOf(one, 'a')).toEqual({ style: { ...style, fontSize: 9 } })
    // For all clips the patch goes into the project's section and into own sections that exist:
    // `a` stays empty, and `b` loses its `fill`.
    const all = patchCaptionSetting(captioned, { kind: 'all' }, 'style', {
      fill: undefined,
      fontSize: 9,
    })
    expect(overrideOf(all, 'a')).toEqual({})
    expect(overrideOf(all, 'b')?.style).toStrictEqual({ fontSize: 9 })
  })

  test('rows hide on their own, and showing all clears that', () => {
    // Hiding one row writes to its clips and not to the project, so the caption found at time 0 is
    // that of the other row, although its clip starts at 5 seconds.
    const hidden = setCaptionsVisible(captioned, false, 'main')
    expect(captionAtTime(hidden, 0)?.id).toBe('b')
    expect(captionsVisible(setCaptionsVisible(hidden, false, 'top'))).toBe(false)
    // Without a row the value goes to the project and the clips' own `hidden` is removed, not set
    // to false.
    expect(overrideOf(setCaptionsVisible(hidden, true), 'a')).toStrictEqual({})
  })

  test('deleting a phrase leaves the shared transcript alone', () => {
    const edited = deleteSelectedCaption(captioned, { clipId: 'a', phrase: { first: 0, count: 2 } })
    expect(timesOf(captionWordsOf(edited, findVideoClip(edited, 'a').clip))).toBe('three@2')
    // Compares identity: the remaining words are stored with the clip, and the captions object of
    // the project is not even copied.
    expect(edited.captions).toBe(captioned.captions)
  })

  test('sources group clips by stored content and leave out local files and silent pictures', () => {
    const of = (assetId: string) => ({ video: { assetId } })
    const stored = (id: string): MediaReference => ({
      id,
      kind: 'video',
      source:
        id === 'mine'
          ? { type: 'local', contentHash: id }
          : { type: 'media-storage', contentHash: id },
    })
    const heard = { audio: { assetId: 'film' } }
    const rows = project({
      main: [video('a', 0, 2, { captioned: {} }), video('b', 2, 3, { captioned: {} })],
      // The film once more in a layout, without its sound, and another part of it.
      top: [video('c', 0, 2, heard), video('d', 2, 1), video('e', 5, 1, heard)],
      others: [
        video('f', 1, 1, { ...of('other'), captioned: {} }),
        video('g', 2, 1, { ...of('mine'), ...heard }),
        video('h', 3, 1, of('other')),
      ],
    })
    // Clips `d` and `h` have neither sound nor captions and `g` plays a local file, so none of
    // them is listed. The film counts as not captioned because `e` has no captions yet, while the
    // one listed clip of `other` has them.
    const sources = captionSources({ project: rows, media: ['film', 'other', 'mine'].map(stored) })
    const facts = sources.map(({ id, number, clipIds, captioned }) => [
      id,
      number,
      clipIds.join(),
      captioned,
    ])
    expect(facts).toEqual([
      ['main:film', undefined, 'a,b,e', false],
      ['media:other', 1, 'f', true],
    ])
    // A hook says without captions what the clip behind it says with them.
    const hook = project({ main: [video('hook', 0, 1), video('a', 1, 4, { captioned: {} })] })
    expect(captionSources({ project: hook, media: [stored('film')] })[0]!.captioned).toBe(true)
  })
})
