import { expect, test } from 'vitest'

import type { LikelyPassage } from '../choosing/index.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import { timedWordsOf } from '../media/speech.ts'
import { readingOf } from '../requests/index.ts'
import { answeredByMeaning } from './film-questions.ts'
import type { OpenQuestions } from './reply.ts'

const WORDS = timedWordsOf('It rained a lot. We paid thirty-four pounds for one pizza.', 130_000)
const [startMs, endMs] = [WORDS[4]!.start, WORDS.at(-1)!.end]
const VIDEO = {
  source: { mediaId: 'talk' },
  hearing: { kind: 'heard', words: WORDS },
} as HeardVideo

const QUESTION = readingOf('how much did he pay for that pizza?', { state: 'plan' })

/** What is answered where the likeliest passage is so likely; without any, nobody has listened yet. */
async function answerTo(likeness: number | undefined, isDone = false) {
  const open: OpenQuestions = {
    questions: [QUESTION],
    media: ['talk'],
    heard: likeness === undefined ? [] : [VIDEO],
    isDone,
    replyWith: ([asked]) => ({ text: asked?.said ?? '' }),
  }
  const around = { mediaId: 'talk', startMs, endMs }
  const passage = { ...around, quote: '', likeness, around } as LikelyPassage
  const meanings = { passagesAbout: async () => [[passage]] }
  return answeredByMeaning(open, meanings, async () => undefined)
}

test('a question about a video is answered by what is said there, as far as that fits', async () => {
  const quote = '“We paid thirty-four pounds for one pizza.”'
  expect((await answerTo(9)).text).toMatch(new RegExp(`^At 2:1\\d: ${quote}$`))
  expect((await answerTo(5)).text).toMatch(new RegExp(`comes closest .*${quote}$`))
  expect((await answerTo(1)).text).toMatch(/nobody/)
  expect((await answerTo(undefined)).text).toMatch(/still listening/)
})

test('what answers a question is offered as a clip, unless a plan is open', async () => {
  expect((await answerTo(9, true)).card).toMatchObject({
    options: [{ reply: expect.stringMatching(/^1 more clip from 2:1\d to 2:1\d$/) }],
  })
  expect((await answerTo(9)).card).toBeUndefined()
  expect((await answerTo(1, true)).card).toBeUndefined()
})
