import { expect, test } from 'vitest'

import type { LikelyPassage } from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import { readingOf } from '../../requests/index.ts'
import { answeredByMeaning } from './film-questions.ts'
import type { OpenQuestions } from './reply.ts'

const RAIN = 'It rained a lot.'
const PAID = 'We paid thirty-four pounds for one pizza.'

const QUESTION = readingOf('how much did he pay for that pizza?', { state: 'plan' })
const OF_NOTHING = readingOf('does he mention Beethoven?', { state: 'plan' })

/** What is answered where the likeliest passage is so likely; without any, nobody has listened yet. */
async function answerTo(
  likeness: number | undefined,
  isDone = false,
  told = PAID,
  question = QUESTION,
) {
  const words = timedWordsOf(`${RAIN} ${told}`, 130_000)
  const source = { mediaId: 'talk' } as StoredMedia
  const video: HeardVideo = { source, hearing: { kind: 'heard', words } }
  const open: OpenQuestions = {
    questions: [question],
    media: ['talk'],
    heard: likeness === undefined ? [] : [video],
    isDone,
    clipWith: () => undefined,
    replyWith: ([asked]) => ({ text: asked?.said ?? '' }),
  }
  const [startMs, endMs] = [words[4]!.start, words.at(-1)!.end]
  const around = { mediaId: 'talk', startMs, endMs }
  const passage = { ...around, quote: '', likeness, around } as LikelyPassage
  const meanings = { passagesAbout: async () => [[passage]] }
  return answeredByMeaning(open, meanings, async () => undefined)
}

test('a question about a video is answered by what is said there, as far as that fits', async () => {
  const quote = `“${PAID}”`
  expect((await answerTo(9)).text).toMatch(new RegExp(`^At 2:1\\d: ${quote}$`))
  expect((await answerTo(5)).text).toMatch(new RegExp(`comes closest .*${quote}$`))
  const inOtherWords = new RegExp(`^Nobody says “Beethoven”.* comes closest .*${quote}$`)
  expect((await answerTo(5, false, PAID, OF_NOTHING)).text).toMatch(inOtherWords)
  expect((await answerTo(1, false, PAID, OF_NOTHING)).text).toMatch(
    /^Nobody says “Beethoven”[^“]*$/,
  )
  expect((await answerTo(undefined)).text).toMatch(/still listening/)
})

test('of a long sentence, what is said around the words of the question is quoted', async () => {
  const long = `${'And then we walked on and on, '.repeat(12)}and that pizza was thirty-four pounds.`
  const { text } = await answerTo(9, false, long)
  expect(text).toMatch(/“….* that pizza was thirty-four pounds\.”$/)
})

test('what answers a question is offered as a clip, unless a plan is open', async () => {
  expect((await answerTo(9, true)).card).toMatchObject({
    options: [{ reply: expect.stringMatching(/^1 more clip from 2:1\d to 2:1\d$/) }],
  })
  expect((await answerTo(9)).card).toBeUndefined()
  expect((await answerTo(1, true, PAID, OF_NOTHING)).card).toBeUndefined()
})
