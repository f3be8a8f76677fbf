/*
 * Checks how saved subtitle words are read, and how captions that only have an address get theirs
 * through a loader passed in by the caller. The loader is a stub, so the tests can count its calls
 * and let it fail. Issues are compared by path or message, in the order in which they arise.
 */
import { describe, expect, it, vi } from 'vitest'

import type { LegacyClip } from '../format/index.ts'
import { loadCaptionSubtitles, readSubtitleWords } from './index.ts'

/**
 * Times are in milliseconds, and one is 705,600 ticks, so a start of 0.5 becomes 352,800.
 */
const word = { text: 'hi', start: 0.5, end: 1000, lineBreak: true }

function documentOf(...captions: Partial<LegacyClip>[]) {
  const clips = captions.map((fields, index) => ({
    id: `c${index}`,
    type: 'CaptionClip',
    ...fields,
  }))
  return { timeline: { layers: [{ id: 'row', clips }] } }
}

describe('stored words', () => {
  it('are read one by one', () => {
    // Faults in extra fields are reported but leave the first word in place. The second starts at
    // 2000, after its end at 1000, and is dropped like the null.
    const stored = [{ ...word, speaker: 'a', id: 'x' }, { ...word, start: 2000 }, null]
    const { words, issues } = readSubtitleWords(stored, 'words')
    expect(words).toStrictEqual([
      { text: 'hi', startTicks: 352_800, endTicks: 705_600_000, lineBreak: true },
    ])
    expect(issues.map(({ path, message }) => `${path}: ${message}`)).toEqual([
      'words[0].speaker: Unknown saved field "speaker"',
      'words[0].id: Expected numeric subtitle selection id',
      'words[1]: Word end precedes its start',
      'words[2]: Invalid subtitle word',
    ])
  })

  it('are fetched once for each address and shared, leaving the stored document alone', async () => {
    // Words in the document win over an address, so b is never asked for. An empty list beside an
    // address does not count as words, but without an address it is accepted as it is.
    const document = documentOf(
      { subtitlesUrl: 'a' },
      { subtitlesUrl: 'a', subtitles: [] },
      { subtitlesUrl: 'b', subtitles: [word] },
      { subtitles: [] },
    )
    const before = structuredClone(document)
    // The numeric id is accepted without an issue, yet it does not appear in the words that the
    // clip receives.
    const loader = vi.fn(async () => ({ words: [{ ...word, id: 1 }], transcription_text: 5 }))
    const { input, issues } = await loadCaptionSubtitles(document, loader)

    const [first, second] = input.timeline!.layers[0]!.clips
    expect(loader.mock.calls).toEqual([['a']])
    expect(first!.subtitles).toEqual([word])
    // Both clips hold the very same array, not two equal ones.
    expect(second!.subtitles).toBe(first!.subtitles)
    expect(issues.map(({ path }) => path)).toEqual([
      'timeline.layers[0].clips[0].subtitlesUrl.transcription_text',
    ])
    expect(document).toEqual(before)
  })

  it('that cannot be fetched cost only their captions', async () => {
    // The words may also come as a bare list, without the record around them that the test above
    // uses.
    const loader = async (url: string) =>
      url === 'good' ? [word] : Promise.reject(new Error('404'))
    const { input, issues } = await loadCaptionSubtitles(
      documentOf({}, { subtitlesUrl: 'bad' }, { subtitlesUrl: 'good' }),
      loader,
    )
    // Captions without words stay in their places, so clip indexes do not move.
    expect(input.timeline!.layers[0]!.clips.map(({ subtitles }) => subtitles)).toEqual([
      undefined,
      undefined,
      [word],
    ])
    expect(issues.map(({ message }) => message)).toEqual([
      'Caption has neither embedded words nor a subtitles URL',
      '404',
    ])
  })
})
