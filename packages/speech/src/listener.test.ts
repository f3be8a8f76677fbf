/*
 * Runs the whole listener on generated sound and checks words, times, speakers and the verdict on
 * foreign speech. Lines of text become a source for ffmpeg, which renders raw samples, and these
 * reach the listener in pieces as a live recording would. All tests share one listener with a
 * single thread, so a test that kept the thread busy would hold up those after it.
 */
import { readFile } from 'node:fs/promises'

import { ffmpegFixture } from '@kavrix/desktop-media/testing'
import { expect, test } from 'vitest'

import { createListener, type HearingNotes } from './listener.ts'
import { SAMPLE_RATE } from './sound.ts'
import { speechSource } from './testing/index.ts'

/**
 * The start times serve twice: they place the lines in the sound and are what the heard words are
 * measured against.
 */
const LINES = [
  { text: 'The window is my main light.', startMs: 700 },
  { text: 'How many do you need to see?', startMs: 4_000 },
]
const SPEECH = speechSource(LINES)
const BILL =
  'I bought four cameras in one year, and in the evening I added it all up. It cost less than one good lens.'
const TALK = speechSource([{ text: BILL, startMs: 0 }])
const GUIDE = speechSource([
  {
    text: 'Welcome to Lisbon! We are here to eat. Breakfast for 1 euro? It still exists! You just have to climb for it. We counted 212 steps.',
    startMs: 0,
  },
])

/** The sound of a `lavfi` source, arriving piece by piece. */
async function* soundOf(source: string): AsyncGenerator<Float32Array> {
  // Raw 32-bit floats in one channel, at the rate by which the listener turns sample counts into
  // milliseconds.
  const form = ['-ar', String(SAMPLE_RATE), '-ac', '1', '-f', 'f32le']
  const bytes = await readFile(await ffmpegFixture('.raw', ['-f', 'lavfi', '-i', source, ...form]))
  // The bytes are copied first, because a Buffer can be a view into a larger block of memory.
  // Using its `buffer` directly could take in foreign bytes.
  const samples = new Float32Array(new Uint8Array(bytes).buffer)
  // `subarray` stops at the end of the samples, so 25,000 of them arrive as 10,000, 10,000 and
  // 5,000.
  for (let from = 0; from < samples.length; from += 10_000) {
    yield samples.subarray(from, from + 10_000)
  }
}

const listener = createListener(1)

test('words are heard as they are said, and when', async () => {
  const { words, isForeign } = await listener.listen(soundOf(SPEECH))

  expect(isForeign).toBe(false)
  expect(words.map(({ text }) => text).join(' ')).toBe(LINES.map(({ text }) => text).join(' '))
  const [the, how] = [words[0]!, words.find(({ text }) => text === 'How')!]
  // Half a syllable.
  expect(Math.abs(the.start - LINES[0]!.startMs)).toBeLessThan(100)
  expect(Math.abs(how.start - LINES[1]!.startMs)).toBeLessThan(100)
  // Each word has to last some time and end before the next begins; the last one has no successor
  // and is compared with Infinity.
  for (const [index, { start, end }] of words.entries()) {
    expect(end).toBeGreaterThan(start)
    expect(end).toBeLessThanOrEqual(words[index + 1]?.start ?? Infinity)
  }
})

test('of two voices, the words of the one who asks are known; one voice alone asks nobody', async () => {
  const questions = ['How did you begin to bake?', 'What does the loaf cost?', 'Do you ever sleep?']
  const answers = [
    'My mother had a small oven in the garden. I burned everything for a year.',
    'It costs four euros. Half of that is time, and time is dear.',
    'I sleep in the afternoon. The dog sleeps beside me, and he snores.',
  ]
  // Each pair begins nine seconds after the one before. With `answersAtMs` at 2,400, the second
  // question starts at 9,000 ms and its answer at 11,400 ms.
  const talkOf = (asked: string[], answered: string[], answersAtMs: number) =>
    asked.flatMap((question, at) => [
      { text: question, startMs: at * 9_000, voice: 'slt' as const },
      { text: answered[at]!, startMs: at * 9_000 + answersAtMs, voice: 'rms' as const },
    ])
  const talk = talkOf(questions, answers, 2_400)
  const askedOf = async (lines: typeof talk) => {
    const { words } = await listener.listen(soundOf(speechSource(lines)))
    // `isOfAsker` is set only on the words of the asker, so all others map to an empty list and
    // vanish.
    return words.flatMap(({ text, isOfAsker }) => (isOfAsker ? text : [])).join(' ')
  }
  expect(await askedOf(talk)).toBe(questions.join(' '))
  // A host may speak more than the guest.
  const told = questions.map((question) => `I bake every Sunday, and it is never good. ${question}`)
  const brief = ['By accident. I was hungry.', 'It costs four euros.', 'I sleep in the afternoon.']
  // The questions are longer here, so the answers start 5,800 ms into each pair instead of 2,400.
  const heard = await askedOf(talkOf(told, brief, 5_800))
  // Only the order of some phrases is checked, which leaves room for a misheard word in between.
  expect(heard).toMatch(/never good.*begin to bake.*loaf cost.*ever sleep/)
  expect(heard).not.toMatch(/accident|euros|afternoon/)
  // With the same voice on every line there is nobody to tell apart, so no word may be marked.
  expect(await askedOf(talk.map((line) => ({ ...line, voice: 'rms' })))).toBe('')
})

test('a word that nobody can make out takes no whole sentences with it', async () => {
  const text = [
    'Now let us talk about bread. I bake bread every Saturday morning. The dough rests for twelve hours in the kitchen.',
    'My oven is very old, and it burns the bottom of every loaf. What can you do about that? Put a tray of water under the bread.',
    'The water keeps the crust soft. My daughter eats half a loaf before breakfast.',
  ].join(' ')
  const { words } = await listener.listen(
    soundOf(
      speechSource([
        { text, startMs: 0, voice: 'rms' },
        { text: BILL, startMs: 21_500 },
      ]),
    ),
  )
  // The silence before each word, with the first measured from the start of the sound. A sentence
  // lost in the middle shows up as a long gap.
  const pauses = words.map(({ start }, index) => start - (words[index - 1]?.end ?? 0))
  expect(Math.max(...pauses)).toBeLessThan(5_000)
})

// The last value is the expected `isForeign`. It holds when more time was foreign than understood,
// so a sound without any voice compares 0 with 0 and gives false.
test.for([
  ['silence', 'anullsrc=d=3', false],
  ['noise', 'anoisesrc=d=3:color=pink:amplitude=0.3', false],
  ['music', "aevalsrc='0.1*(sin(440*t)+sin(554*t)+sin(659*t))*(0.6+0.4*sin(9*t))':d=3", false],
  // The model finds one word in it, and repeats it without end.
  ['many voices at once', `${GUIDE},aecho=0.8:0.9:250|600|1000|1500:1|1|1|1,atrim=end=8`, true],
  // No language sounds like this one.
  ['speech played backwards', `${TALK},areverse`, true],
] as const)('nothing is made up for %s', async ([, source, isForeign]) => {
  const speech = await listener.listen(soundOf(source))
  expect(speech).toEqual({ words: [], isForeign })
})

test('a listener who is told to stop does so, and listens to the next sound', async () => {
  const controller = new AbortController()
  // Not awaited yet, so that the abort below comes while the listener is still at work.
  const stopped = listener.listen(soundOf(SPEECH), { signal: controller.signal })
  controller.abort()
  await expect(stopped).rejects.toThrow('aborted')

  // There is only one ear, so this call would wait without end if the stopped one had not given it
  // back.
  expect((await listener.listen(soundOf(SPEECH))).words).not.toEqual([])
})

test('a stretch that is noted already is taken from the notes', async () => {
  // A plain Map fits, as its `get` and `set` have the form the notes need, keyed by the start of a
  // stretch in milliseconds.
  const notes: HearingNotes = new Map()
  const heard = await listener.listen(soundOf(SPEECH), { notes })
  const silence = soundOf('anullsrc=d=3')
  // Notes are found by start time alone. Silence that begins where the speech did therefore yields
  // the noted words, which proves that it was not heard itself.
  expect(await listener.listen(silence, { notes })).toEqual(heard)
})
