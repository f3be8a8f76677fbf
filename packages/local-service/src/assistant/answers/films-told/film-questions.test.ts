/*
 * Checks how questions about films are told apart and answered, mostly by running
 * answeredByMeaning on one made-up video. No real search takes place: the tests hand over the
 * passages themselves, and the likeness they give decides which wording comes back. What an answer
 * says is read from the text of the reply, and what it offers from its card. The last tests leave
 * the answers aside and check only the kind of a question, or the words on a button.
 */
import { expect, test } from 'vitest'

import { type LikelyPassage, type Part, sharedMsOf, type Stretch } from '../../../choosing/index.ts'
import { filmWordOf } from '../../../film-names/film-words.ts'
import { createFilmSpelling } from '../../../film-names/films-named.ts'
import type { HeardVideo } from '../../../media/heard-video.ts'
import type { StoredMedia } from '../../../media/media-record.ts'
import { timedWordsOf } from '../../../media/speech.ts'
import { type Reading, readingOf } from '../../../requests/index.ts'
import type { Brief } from '../../../runs/brief.ts'
import { kindsAsked } from '../../questions/questions-asked.ts'
import { offerOf } from '../../wish/offers/offered-parts.ts'
import type { OpenQuestions } from '../reply.ts'
import { answeredByMeaning } from './film-questions.ts'

/** Neighbouring stories share a breath. */
const BREATH_MS = 500
/**
 * These four words come first, so words[4] below is where the next sentence begins.
 */
const RAIN = 'It rained a lot.'
const PAID = 'We paid thirty-four pounds for one pizza.'

const QUESTION = readingOf('how much did he pay for that pizza?', { state: 'plan' })
/**
 * The name is not said in the video, so the answer has to say so, whatever passage comes closest.
 */
const OF_NOTHING = readingOf('does he mention Beethoven?', { state: 'plan' })

const openWith = (questions: Reading[], heard: HeardVideo[]): OpenQuestions => ({
  questions,
  beside: '',
  media: ['talk'],
  heard,
  state: 'none',
  isOffered: true,
  films: ['talk'],
  // No clip shows anything here, so every passage counts as new and may be offered.
  clipWith: () => undefined,
  clipsSaying: () => ({ all: [], isAny: false }),
  toldParts: [],
  shownParts: [],
  // By the time this is called, the answer is written into the said of each question about the
  // film. A card appears only if offers were handed over, which lets the tests see whether there
  // were any.
  replyWith: ([asked], offers = []) => ({
    text: asked?.said ?? '',
    card: offers.length > 0 ? { type: 'choices', options: offers } : undefined,
  }),
})

/** What is answered where the likeliest passage is so likely; without any, nobody has listened yet. */
async function answerTo(
  likeness: number | undefined,
  isDone = false,
  told = PAID,
  question = QUESTION,
  before?: OpenQuestions['before'],
) {
  // 130 seconds are 2:10 on the clock, and the times expected below rest on that.
  const words = timedWordsOf(`${RAIN} ${told}`, 130_000)
  const source = { mediaId: 'talk' } as StoredMedia
  const video: HeardVideo = { source, hearing: { kind: 'heard', words } }
  const open: OpenQuestions = {
    ...openWith([question], likeness === undefined ? [] : [video]),
    state: isDone ? 'made' : 'plan',
    before,
  }
  const [startMs, endMs] = [words[4]!.start, words.at(-1)!.end]
  const around = { mediaId: 'talk', startMs, endMs }
  // The passage is its own surroundings, so the quote can't reach back to the rain.
  const passage = { ...around, quote: '', likeness, around } as LikelyPassage
  const meanings = { passagesAbout: async () => [[passage]] }
  // Without a likeness no video is heard yet, and listening gives nothing either, which leads to
  // the text that asks for patience.
  return answeredByMeaning(open, meanings, async () => undefined)
}

// An answer needs a likeness of 9 and a hint 4.5: so 9 is quoted outright, 5 only as what comes
// closest, and 1 is not quoted where the word asked for is never said.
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
  // Twelve times seven words come before the last clause, far more than the 45 that a quote may
  // have. “Pizza” is at index 86, so the quote starts ten words earlier, at 76, and runs to the
  // end.
  const long = `${'And then we walked on and on, '.repeat(12)}and that pizza was thirty-four pounds.`
  const { text } = await answerTo(9, false, long)
  expect(text).toMatch(/“….* that pizza was thirty-four pounds\.”$/)
})

test('whoever asks what else there is hears no story again', async () => {
  const things = 'goat ferry aunt letter oven bees moon tent piano storm bridge cake'.split(' ')
  const stories = things.map(
    (each) => `So, the ${each}. Nobody had told me about the ${each} before.`,
  )
  const words = timedWordsOf(stories.join(' '), 280_000)
  const source = { mediaId: 'talk', durationMs: 280_000 } as StoredMedia
  const heard: HeardVideo[] = [{ source, hearing: { kind: 'heard', words } }]
  // Stories are found even if no passage matches the question.
  const meanings = { passagesAbout: async () => [] }
  const ask = (text: string, toldParts: Part[]) => {
    const question = readingOf(text, { state: 'none' })
    const before = { topic: 'What are the best moments in it?', isOfFilm: true }
    return answeredByMeaning({ ...openWith([question], heard), before, toldParts }, meanings)
  }
  const first = (await ask('which stories are in there?', [])).toldParts!
  // The parts told first go back in as toldParts, and “what else” keeps them out of the next
  // choice.
  const next = (await ask('nice, and what else?', first)).toldParts!
  // Without this, the check for overlaps would also pass on an empty answer.
  expect([first.length > 1, next.length > 0]).toEqual([true, true])
  expect(next.filter((part) => first.some((each) => sharedMsOf(each, part) > BREATH_MS))).toEqual(
    [],
  )
})

test('what answers a question is offered as a clip, unless a plan is open', async () => {
  expect((await answerTo(9, true)).card).toMatchObject({
    options: [{ reply: expect.stringMatching(/^1 more clip from 2:1\d to 2:1\d$/) }],
  })
  // The same passage as above, but an open plan turns offers off.
  expect((await answerTo(9)).card).toBeUndefined()
  expect((await answerTo(1, true, PAID, OF_NOTHING)).card).toBeUndefined()
})

// The one planned story spans the whole talk, yet only its parts count as shown.
test('a plan has a sentence only where a part of its clips does', async () => {
  const question = readingOf('will the sentence about the pizza be in it?', { state: 'plan' })
  const words = timedWordsOf(`${RAIN} ${PAID} Then we went home.`, 0)
  const source = { mediaId: 'talk' } as StoredMedia
  const pizza = { mediaId: 'talk', startMs: words[4]!.start, endMs: words[11]!.end }
  const whole = { mediaId: 'talk', startMs: 0, endMs: words.at(-1)!.end }
  const passage = { ...pizza, quote: PAID, likeness: 12, around: whole } as LikelyPassage
  const answerWith = async (parts: Stretch[], staying?: string): Promise<string> => {
    const shows = [{ ...whole, title: 'The rain', score: 1, parts }]
    const open: OpenQuestions = {
      ...openWith([question], [{ source, hearing: { kind: 'heard', words } }]),
      state: 'plan',
      // The title is given for any passage, wherever it is. The plan is asked first, so this one
      // shows up only where no planned clip has the passage.
      clipWith: () => staying,
      clipsSaying: () => ({ all: staying ? [staying] : [], isAny: staying !== undefined }),
      plan: {
        goal: 'CLIPS',
        request: '1 clip',
        format: { aspect: '9:16' },
        outputs: 1,
        shows,
      } as unknown as Brief,
    }
    return (await answeredByMeaning(open, { passagesAbout: async () => [[passage]] })).text
  }
  // Together these leave out just the passage, so neither shares more than half of it.
  const around = [
    { startMs: 0, endMs: pizza.startMs },
    { startMs: pizza.endMs, endMs: whole.endMs },
  ]
  expect(await answerWith([whole])).toMatch(/^The plan has it, in “The rain”/)
  expect(await answerWith(around)).toMatch(/^This plan doesn't show it/)
  // A finished clip that the plan leaves alone has it, too.
  expect(await answerWith(around, 'Pizza')).toMatch(/^The plan has it, in “Pizza”/)
})

test('a question that names nothing goes on about what was spoken of', async () => {
  const further = readingOf('and is there more about it?', { state: 'plan' })
  const before = { topic: 'how much the pizza was', isOfFilm: true }
  const { ofFilm } = await answerTo(9, false, PAID, further, before)
  // The question names nothing itself, so the earlier topic is put before it.
  expect(ofFilm).toBe('how much the pizza was and is there more about it?')
  // This one says what it is about, so the same topic is left out.
  expect((await answerTo(9, false, PAID, QUESTION, before)).ofFilm).toBe(QUESTION.text)
})

// Small differences decide: “how long did it take” asks about the film, “how long does it take”
// about the wait for the clips.
test.each([
  ['and is it paid', 'inside'],
  ['how long did it take', 'inside'],
  ['have I been charged yet?', 'charged'],
  ['what does it cost', 'price'],
  ['how long does it take', 'wait'],
])(
  'before anything is made, “%s” after an answer from the film asks about %s',
  async (text, kind) => {
    const present = { state: 'none' } as const
    const before = { topic: 'how much debt he had', isOfFilm: true }
    const [asked] = await kindsAsked([readingOf(text, present)], [], { ...present, before })
    expect(asked).toMatchObject({ kind })
  },
)

test.each([
  ["that's still got money in it, I think?", 'shown'],
  ['are there captions in it?', 'given'],
])('of clips without money talk, “%s” asks about %s', async (text, kind) => {
  // The clips were to leave the money out, so asking if it is still in them is about what they
  // show, not about what the film says.
  const about = ['without the money talk']
  const present = { state: 'made', form: 'clips', count: 3, about } as const
  const [asked] = await kindsAsked([readingOf(text, present)], [], { state: 'made', about })
  expect(asked).toMatchObject({ kind })
})

test('of several films, a button names the one whose story it offers', () => {
  const films = ['wedding', 'kitchen'].map((mediaId) => ({ mediaId, name: mediaId, fileName: '' }))
  // 287 seconds are 4:47 and 321 are 5:21, the times that the button has to carry.
  const part = { mediaId: 'kitchen', startMs: 287_000, endMs: 321_000 }
  const { reply } = offerOf('the money', part, { films: films.map(({ mediaId }) => mediaId) })
  // The words on the button are read back like a typed wish, so count, times and film must all
  // survive the way there and back.
  const { passages } = readingOf(createFilmSpelling(films)(reply), { state: 'none' })
  expect(passages.map(({ mark, text }) => [mark, text])).toEqual([
    ['count', '1'],
    ['from', '4:47 to 5:21'],
    ['wanted', filmWordOf('kitchen')],
  ])
})
