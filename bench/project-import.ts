/** What opening a large project of the older editor costs. Run with `node bench/project-import.ts`. */
import { execFileSync } from 'node:child_process'

import { editorDocumentFormat, readEditorDocument } from '@kavrix/editor-document'
import { type ImportLoaders, importStoredProject, type MediaRequest } from '@kavrix/project-import'

/**
 * 20,000 words of 0.3 s fill a film of 6,000 s, which has room for 300 cuts of 10 s that skip
 * every other ten seconds.
 */
const WORDS = 20_000
const WORD_SECONDS = 0.3
const FILM_SECONDS = WORDS * WORD_SECONDS
const CUT_SECONDS = 10

const style = { width: 1080, height: 1920, position: [540, 960], scale: [1, 1] }
const colours = ['#ff0000', '#00ff00', '#0000ff', '#ffff00', '#00ffff', '#ff00ff', '#eeeeee']

function times<Value>(count: number, make: (index: number) => Value): Value[] {
  return Array.from({ length: count }, (_, index) => make(index))
}

/** Every other ten seconds of the film, one after the other. */
function cutTimes(index: number) {
  // Cut 7 has a left trim of 140 s and a start of 70 - 140 = -70 s, so its visible part begins at
  // 70 s, right after cut 6. The right trim of 6000 - 140 - 10 = 5850 s leaves ten seconds to
  // show. From cut 300 on, the remainder takes the trim back to 0 and the film is used again.
  const leftTrim = (index * 2 * CUT_SECONDS) % FILM_SECONDS
  return {
    startTime: index * CUT_SECONDS - leftTrim,
    duration: FILM_SECONDS,
    leftTrim,
    rightTrim: FILM_SECONDS - leftTrim - CUT_SECONDS,
  }
}

/**
 * The cuts come first among the layers and so get the id row-0, which mainLayerId names. Further
 * rows follow as row-1 and up.
 */
function storedProject(cuts: number, rows: object[][]) {
  const videos = times(cuts, (index) => ({
    id: `cut-${index}`,
    type: 'video',
    mediaDataId: 'film',
    ...cutTimes(index),
    style,
  }))
  return {
    display: { width: 1080, height: 1920, backgroundColor: '#000000' },
    customData: [
      ['specialLayers', { mainLayerId: 'row-0' }],
      ['palette', { id: 1, colors: colours.map((colour, index) => [index + 1, colour]) }],
    ],
    timeline: {
      fps: 30,
      layers: [videos, ...rows].map((clips, index) => ({ id: `row-${index}`, clips })),
    },
    library: {
      media: [
        { id: 'film', type: 'video', url: 'https://media.example/film.mp4' },
        { id: 'logo', type: 'image', url: 'https://media.example/logo.png' },
      ],
    },
  }
}

/**
 * Half of the clips are cuts, a quarter logos and a quarter titles: 2,000 gives 1,000, 500 and
 * 500. The count should divide by four, or the shares are cut down to whole numbers.
 */
function mixedClips(count: number) {
  const placed = (kind: string, index: number) => ({
    id: `${kind}-${index}`,
    startTime: index * CUT_SECONDS,
    duration: 2,
  })
  return storedProject(count / 2, [
    times(count / 4, (index) => ({
      ...placed('logo', index),
      type: 'image',
      mediaDataId: 'logo',
      style,
    })),
    times(count / 4, (index) => ({
      ...placed('title', index),
      type: 'CustomTextClip',
      text: `Title ${index}`,
      style: {
        position: [540, 400],
        scale: [1, 1],
        fontFamily: 'Roboto',
        fill: colours[index % 7],
      },
    })),
  ])
}

/**
 * Caption and cut of the same index share their times and are tied by videoClipId. The captions
 * all name one address for their words, which is what the measure of shared words rests on.
 */
function captionedCuts(count: number) {
  const captions = times(count, (index) => ({
    id: `caption-${index}`,
    type: 'CaptionClip',
    ...cutTimes(index),
    subtitlesUrl: 'https://media.example/words.json',
    config: { baseStyle: { fontFamily: 'Roboto' } },
    customData: [['videoClipId', `cut-${index}`]],
  }))
  return storedProject(count, [captions])
}

/**
 * The words are made once, before any clock starts, and every call of json answers with the same
 * array, so neither network nor parsing counts. Times are in milliseconds: word 1 runs from 300 to
 * about 570. The extra fields go into every word.
 */
function loadersOf(wordFields = {}): ImportLoaders<MediaRequest> {
  const words = times(WORDS, (index) => ({
    text: `word${index}`,
    start: index * WORD_SECONDS * 1000,
    end: (index + 0.9) * WORD_SECONDS * 1000,
    ...wordFields,
  }))
  return {
    json: async () => ({ words }),
    mediaInfo: async () => style,
    mediaDuration: async () => FILM_SECONDS,
    media: (request) => request,
  }
}

async function open(stored: object, loaders: ImportLoaders<MediaRequest>) {
  const { project, assets, issues } = await importStoredProject(stored, loaders)
  // Errors that mention the speaker are let through, since one measure puts that unknown field
  // into every word on purpose. Another error, or no project, stops the benchmark, so that a
  // failed import is not timed as a quick one.
  const error = issues.find(
    ({ severity, message }) => severity === 'error' && !message.includes('speaker'),
  )
  if (!project || error) throw new Error(`The import failed: ${error?.message}`)
  return { format: editorDocumentFormat, version: 1, project, media: assets }
}

/**
 * The fastest of five runs counts, as the one least disturbed by other work on the machine. The
 * work is called five times, which callers that use up their input must allow for.
 */
async function fastest(work: () => unknown): Promise<number> {
  let best = Number.POSITIVE_INFINITY
  for (let run = 0; run < 5; run++) {
    const start = performance.now()
    await work()
    best = Math.min(best, performance.now() - start)
  }
  return best
}

function timeOf(stored: object, loaders = loadersOf()): Promise<number> {
  return fastest(() => open(stored, loaders))
}

/** In a process of its own, since the peak of this one never falls again. */
function peakMegabytesOf(cuts: number): number {
  // The child runs this same file with the number of cuts as its argument, takes the first branch
  // below and prints one number. Anything else it printed to standard output would turn the result
  // into NaN.
  return Number(execFileSync(process.execPath, [import.meta.filename, String(cuts)]))
}

function print(measure: string, value: number, baseline: number, unit: string, wanted: number) {
  const figures = `${value.toFixed(0)} against ${baseline.toFixed(0)} ${unit}`
  console.log(
    `${measure}: ${(value / baseline).toFixed(1)} x (${figures}), wanted at most ${wanted} x`,
  )
}

if (process.argv[2]) {
  const stored = captionedCuts(Number(process.argv[2]))
  const loaders = loadersOf()
  // Read after the input is built, so that only what the import adds to the peak counts. Node
  // gives the figure in kilobytes.
  const before = process.resourceUsage().maxRSS
  await open(stored, loaders)
  console.log(String((process.resourceUsage().maxRSS - before) / 1024))
} else {
  const saved = JSON.stringify(await open(mixedClips(2000), loadersOf()))
  // One copy for each of the five runs of fastest, which pops them. They are parsed beforehand so
  // that JSON.parse stays out of the time, and no run reads a document that an earlier one has
  // had.
  const copies = times(5, () => JSON.parse(saved))
  const mixed = await timeOf(mixedClips(2000))
  print(
    '2,000 mixed clips against reading the result',
    mixed,
    await fastest(() => readEditorDocument(copies.pop())),
    'ms',
    10,
  )
  print('four times the clips', await timeOf(mixedClips(8000)), mixed, 'ms', 5)

  // Kept as the baseline for two measures: 300 cuts over the same words, and one cut whose words
  // carry an unknown field.
  const oneCut = await timeOf(captionedCuts(1))
  print(
    '300 cuts that share their words against one',
    await timeOf(captionedCuts(300)),
    oneCut,
    'ms',
    5,
  )
  print('their peak memory', peakMegabytesOf(300), peakMegabytesOf(1), 'MB', 5)
  print(
    'an unknown field in every word',
    await timeOf(captionedCuts(1), loadersOf({ speaker: 1 })),
    oneCut,
    'ms',
    5,
  )
}
