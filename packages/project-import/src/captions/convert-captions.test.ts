/*
 * Runs whole conversions over small projects and reads back the shared captions, the override of
 * each video and the issues. The helpers pair caption n with video n, both standing at 2n seconds,
 * and all videos show the same recording unless a test says otherwise. Captions therefore share
 * one transcript by default, and an empty override means that a video adds nothing to it.
 */
import {
  type Composition,
  parseComposition,
  TICKS_PER_SECOND as SECOND,
  type VideoClip,
} from '@kavrix/editor-document'
import { describe, expect, it } from 'vitest'

import { convertCaptions } from './index.ts'

/**
 * Saved in milliseconds: each word lasts half a second, and they start at 0, 1, 2 and 3 s.
 */
const spoken = ['one', 'two', 'three', 'four'].map((text, index) => ({
  text,
  start: index * 1000,
  end: index * 1000 + 500,
}))

/** Two seconds of one recording; the video of index n stands at 2n seconds. */
function video(index: number, fields: Partial<VideoClip> = {}): VideoClip {
  return {
    kind: 'video',
    id: `v${index}`,
    startTicks: 2 * index * SECOND,
    durationTicks: 2 * SECOND,
    contentInTicks: 0,
    transform: { x: 0, y: 0, width: 1080, height: 1920 },
    wrap: 'clamp',
    video: { assetId: 'talk' },
    ...fields,
  }
}

function caption(index: number, fields: object = {}) {
  const customData = [['videoClipId', `v${index}`]]
  return {
    id: `c${index}`,
    type: 'CaptionClip',
    startTime: 2 * index,
    duration: 2,
    subtitles: spoken,
    customData,
    ...fields,
  }
}

function convert(
  videos: VideoClip[],
  rows: object[][],
  reroutes?: Map<string, string | undefined>,
) {
  // The conversion writes into this project and its videos, so the overrides are read from the
  // very objects passed in. Parsing the project afterwards also proves that the result is a valid
  // composition.
  const project: Composition = {
    display: { width: 1080, height: 1920, backgroundColor: '#000000' },
    timeline: { fps: 30, layers: [{ id: 'main', clips: videos }] },
  }
  const layers = rows.map((clips, index) => ({ id: `row${index}`, clips }))
  const issues = convertCaptions({ timeline: { layers } }, project, () => undefined, reroutes)
  return {
    captions: parseComposition(project).captions,
    overrides: videos.map(({ captioned }) => captioned),
    issues,
    found: issues.map(({ code, details }) => `${code} ${details?.clipId ?? ''}`),
  }
}

const timesOf = (override: VideoClip['captioned']) =>
  override!.words!.map(({ text, startTicks, endTicks }) => [
    text,
    startTicks / SECOND,
    endTicks / SECOND,
  ])

describe('stored captions', () => {
  it('become the settings of the project', () => {
    const stored = caption(0, {
      style: { position: [540, 1440], scale: [1, 2], fill: '#111', fontSize: 40, alpha: 0.5 },
      config: {
        maxWidth: 80,
        maxSilentDuration: 0.5,
        baseStyle: { fill: '#222' },
        activeWordStyle: { borderRadius: 10 },
      },
      customData: [
        ['videoClipId', 'v0'],
        ['subtitleLocale', 'fr'],
        ['captionReference', { captionStyleId: 7 }],
      ],
    })
    const { captions, overrides, issues } = convert([video(0)], [[stored]])
    // A lone caption wins every vote, so all its settings move to the project and its video keeps
    // an empty override.
    expect([overrides, issues]).toEqual([[{}], []])
    expect(captions).toEqual({
      style: { fill: '#222', fontSize: 40 },
      activeWord: { backgrounds: [{ around: 'word', look: { kind: 'box', radius: 0.25 } }] },
      activeLine: {},
      keepWordStyle: false,
      keepLineStyle: false,
      layout: { maxLines: 2, maxWordsPerLine: 5, maxWidth: 0.8, breakOnSilenceTicks: SECOND / 2 },
      placement: { x: 0.5, y: 0.75, scaleY: 2 },
      animations: [],
      opacity: 0.5,
      hidden: false,
      locale: 'fr',
      presetId: '7',
      transcripts: {
        talk: spoken.map(({ text }, index) => ({
          text,
          startTicks: index * SECOND,
          endTicks: (index + 0.5) * SECOND,
        })),
      },
    })
  })

  it('leave to a video only what it does not share with most', () => {
    const corrected = spoken.with(1, { ...spoken[1]!, text: 'too' })
    // Only this caption differs: a trim of half a second at both ends leaves 0.5 s to 1.5 s of its
    // two seconds.
    const odd = caption(0, {
      config: { maxLines: 3 },
      subtitles: corrected,
      leftTrim: 0.5,
      rightTrim: 0.5,
      subtitlesOffset: 500,
    })
    const { captions, overrides } = convert(
      [video(0), video(1), video(2)],
      [[odd, caption(1), caption(2)]],
    )
    // Two lines win by two captions to one, and the transcript likewise keeps the word that most
    // captions have.
    expect(captions!.layout.maxLines).toBe(2)
    expect(captions!.transcripts.talk![1]!.text).toBe('two')
    expect(overrides[0]).toMatchObject({
      layout: { maxLines: 3 },
      fromTicks: SECOND / 2,
      toTicks: 1.5 * SECOND,
    })
    expect(overrides[0]!.words![1]!.text).toBe('too')
    expect(overrides.slice(1)).toEqual([{}, {}])
  })

  it('move their words into the source time of their video', () => {
    const { overrides } = convert(
      [
        video(0),
        video(1, { speed: 2, contentInTicks: 10 * SECOND }),
        video(2, { contentInTicks: 2 * SECOND }),
      ],
      [[caption(0, { subtitlesOffset: 500 }), caption(1), caption(2, { subtitlesOffset: 2000 })]],
    )
    // An offset of 500 ms moves the words half a second earlier. The first then ends at 0 and the
    // last starts at 2.5 s, beyond the two-second video, so both drop out.
    expect(timesOf(overrides[0])).toEqual([
      ['two', 0.5, 1],
      ['three', 1.5, 2],
    ])
    // At speed 2 a word's time in the clip counts double: the second starts at 1 s, so at 10 + 1 ×
    // 2 = 12 s of the source.
    expect(timesOf(overrides[1])).toEqual([
      ['one', 10, 11],
      ['two', 12, 13],
    ])
    // The offset of 2 s and the content start of 2 s cancel out. The words land where the
    // transcript has them, so none are stored.
    expect(overrides[2]).toEqual({})
  })

  it.each([1.1, 1.15, 0.7])('end with their video at speed %d, whatever the rounding', (speed) => {
    const { overrides } = convert([video(0, { speed })], [[caption(0)]])
    // A fromTicks or toTicks here would mean that the ends of caption and video were rounded
    // differently and no longer matched.
    expect(Object.keys(overrides[0]!)).toEqual(['words'])
  })

  it("compete for a video: its own on a caption row wins, and a borrowed one's words stay its own", () => {
    // The picture keeps this from being a caption row, so the stray loses to the caption of the
    // third row although it comes first.
    const strayRow = [caption(0, { id: 'stray' }), { id: 'picture', type: 'image' }]
    const borrowed = [
      caption(0, { id: 'voice' }),
      caption(1, { id: 'alone' }),
      caption(5, { id: 'uncovered' }),
    ]
    // A borrowed caption that leads to undefined goes away without a report, as the expected
    // issues show.
    const reroutes = new Map([
      ['voice', 'v0'],
      ['alone', 'v1'],
      ['uncovered', undefined],
    ])
    const videos = [video(0), video(1, { video: { assetId: 'other' } })]
    const { captions, overrides, found } = convert(
      videos,
      [strayRow, borrowed, [caption(0)]],
      reroutes,
    )
    expect(found).toEqual(['duplicate-stray-caption stray', 'caption-owner-collision voice'])
    expect(Object.keys(captions!.transcripts)).toEqual(['talk'])
    // The first video takes its words from the transcript. The second draws a borrowed caption,
    // whose four words stay on it and add no transcript for its recording.
    expect(overrides.map((override) => override!.words?.length)).toEqual([undefined, 4])
  })

  // A caption trimmed to nothing vanishes silently, whereas a negative length is reported. Unknown
  // fields and words that cannot be had are reported too, but the caption stays.
  it.each([
    [{ leftTrim: 1, rightTrim: 1 }, [], false],
    [{ customData: [['videoClipId', 'gone']] }, ['caption-owner-missing c0'], false],
    [{ config: { maxLines: 0 } }, ['invalid-caption c0'], false],
    [{ duration: -1 }, ['invalid-caption c0'], false],
    [
      { config: { speed: 1, activeLineStyle: { tint: 1 } } },
      ['unknown-caption-field c0', 'unknown-text-field c0'],
      true,
    ],
    [
      { subtitles: undefined, subtitlesId: 's' },
      ['sdk-only-subtitles ', 'caption-subtitles-unavailable '],
      true,
    ],
    [{ subtitlesId: '' }, [], true],
  ])('with %j report %j and spare the others', (fields, expected, isKept) => {
    const { overrides, found } = convert([video(0), video(1)], [[caption(0, fields), caption(1)]])
    // Issues without a clipId in their details leave a trailing space in this list.
    expect(found).toEqual(expected)
    expect(overrides.map(Boolean)).toEqual([isKept, true])
  })

  it('count the words that are shorter than their entry', () => {
    const config = { wordAnimation: 'slideUp', wordAnimationDuration: 0.48, lineAnimation: 'flick' }
    // The lists must be equally long, so the line entry set beside it may raise no issue of its
    // own.
    expect(convert([video(0)], [[caption(0, { config })]]).issues).toMatchObject([
      {
        path: 'timeline.layers[0].clips[0].config.wordAnimation',
        message: expect.stringContaining('4 words are shorter than the 0.48 s entry'),
      },
    ])
  })
})
