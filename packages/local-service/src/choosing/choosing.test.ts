/*
 * Checks the way from a request in plain words to the clips that are taken from a talk. The first
 * tables read a topic and a length out of requests; later tests hand such readings, together with
 * invented speech, to spokenMomentsOf and look at where clips start and end and what they are
 * called. The speech is written as text and timed by timedWordsOf, whose second argument is the
 * time in milliseconds from which the words run. Tests with several turns carry the end of one
 * turn into the start of the next, so turns have to be built in order.
 */
import { expect, test } from 'vitest'

import { timedWordsOf } from '../media/speech.ts'
import { askedOf } from '../requests/index.ts'
import { isMentioned, spokenMomentsOf, titlesIn } from './index.ts'

// The phrase is said back to whoever asked, so "my dog" becomes "your dog". Of several lines the
// last one with a topic counts, which is why the sauce wins over cooking. Words about the
// audience, about video making or in another language give no topic, and neither does a script
// quoted after a colon.
test.each([
  ['Make 3 clips about the price of breakfast', 'the price of breakfast'],
  ['3 pricing clips under 30 seconds', 'pricing'],
  ['two shorts on what it costs to fix a boat', 'what it costs to fix a boat'],
  [
    'Cut the part where I talk about my dog and how he swims, vertical',
    'your dog and how he swims',
  ],
  ['Clips about cooking\nrather about the sauce, please', 'the sauce'],
  ['3 punchy clips, the funniest ones, that I can share with friends', undefined],
  ['Make 4 clips of the best moments for people who love Lisbon', undefined],
  [
    'This is my talk about small boats. Find the four strongest stories. My followers are people who dream of the sea.\nAnd keep each one under forty seconds',
    undefined,
  ],
  ['Here is an interview about bees, make 3 clips about honey', 'honey'],
  ['Prepare the same brief again so I can change what I want and start over.', undefined],
  ['3 clips about social media and what I love', 'social media and what you love'],
  ['At least 5 clips, one per question', undefined],
  ['Crée des clips à partir de ma vidéo', undefined],
  ['Make clips of my recording. This is the script I followed:\nGreen tea is great', undefined],
])('"%s" asks for %s', (request, phrase) => {
  expect(askedOf(request).topic?.phrase).toBe(phrase)
})

// A bare length leaves room on both sides: 30 seconds become 22.5 (three quarters) to 34.5 (15
// percent more). An upper limit alone sets the least to a quarter of it, a lower limit alone sets
// the most to its double, and a range stays as it is. Lengths that describe the video or a part of
// it are no wish for the clips.
test.each([
  ['3 clips of 30 seconds', 22.5, 34.5],
  ['one 20-40 second clip', 20, 40],
  ['5 clips, each under a minute', 15, 60],
  ['at least 45s each', 45, 90],
  ['30 seconds max', 7.5, 30],
  ['keep each one under forty seconds', 10, 40],
  ['thirty to forty-five seconds', 30, 45],
  ['clips of the first two minutes of my 3 minute video', undefined, undefined],
])('"%s" wants %s to %s seconds', (request, least, most) => {
  const { leastMs, mostMs } = askedOf(request).length ?? {}
  // The && passes a missing length on as undefined, where a plain division would give NaN.
  expect([leastMs && leastMs / 1_000, mostMs && mostMs / 1_000]).toEqual([least, most])
})

const FILLER = 'We walked along the river for a while, and then it began to rain a little.'
/**
 * The two sentences about prices lie far apart and away from both ends, so a clip can't find them
 * just by starting at the beginning or by running long.
 */
const TALK = [
  ...Array.from({ length: 12 }, () => FILLER),
  'Why did we change our prices? Because nobody understood the old ones.',
  ...Array.from({ length: 12 }, () => FILLER),
  'Pricing is a story that you tell 100 times.',
  ...Array.from({ length: 12 }, () => FILLER),
].join(' ')
const WORDS = timedWordsOf(TALK, 500)
/**
 * Two seconds of silence follow the last word, so the film's end and the speech's end differ.
 */
const SPEECH = { words: WORDS, durationMs: WORDS.at(-1)!.end + 2_000 }

test('a word that looks like a longer form is found all the same', () => {
  const words = timedWordsOf('Roots need air. You water them in the morning.', 0)
  const { topic } = askedOf('1 clip about watering')
  expect(isMentioned(words, topic!)).toBe(true)
})

test('clips hold what was asked for, in any of its forms, and are named after it', () => {
  // The request says "price" while the talk says "prices" and "Pricing", so both moments depend on
  // matching forms of a word.
  const moments = spokenMomentsOf(SPEECH, 2, askedOf('2 clips about the price, 20 seconds'))
  expect(moments.map(({ title, topicShare }) => [title, topicShare > 0])).toEqual([
    ['Why did we change our prices?', true],
    ['Pricing is a story that you tell 100 times', true],
  ])
  // The reasons follow from the sentences themselves: the first is a question, the second has the
  // number 100.
  expect(moments.map(({ why }) => why)).toEqual(['It opens with a question.', 'It has a number.'])
})

test.each([
  [1, ''],
  [4, ' of 15 seconds'],
  [6, ' under 20 seconds'],
  [9, ''],
])('%d clips%s are whole sentences, and none overlaps another', (count, request) => {
  const { length } = askedOf(request)
  const moments = spokenMomentsOf(SPEECH, count, { length })
  expect(moments).toHaveLength(count)
  expect(new Set(moments.map(({ title }) => title)).size).toBe(count)
  // Holds the end of the clip before, so the loop demands clips in the order of the film as well
  // as no overlap; one may begin exactly where another ends.
  let free = 0
  for (const { startMs, endMs } of moments) {
    expect(startMs).toBeGreaterThanOrEqual(free)
    free = endMs
    // A word is cut when a clip's start or end falls strictly inside it; a boundary that just
    // touches the word is fine.
    const isCut = ({ start, end }: (typeof WORDS)[number]) =>
      (start < startMs && end > startMs) || (start < endMs && end > endMs)
    expect(WORDS.filter(isCut)).toEqual([])
    const inside = WORDS.filter(({ start, end }) => start >= startMs && end <= endMs)
    expect(inside[0]!.text).toMatch(/^[A-Z]/)
    expect(inside.at(-1)!.text).toMatch(/[.?]$/)
    // Clips may run a little over to finish a sentence: "under 20 seconds" passes up to 20.6
    // seconds.
    if (length) expect(endMs - startMs).toBeLessThan(length.mostMs + 600)
  }
})

// Titles drop an opening "Because" clause or "And" and get a new capital letter, and they stop
// before a further clause. The comma in "20,000" must not count as such a stop. Where a long
// sentence offers no clause to stop at, it is broken off between words with an ellipsis.
test.each([
  [
    'Because nobody likes to do it, what does it cost to repair a boat?',
    'What does it cost to repair a boat?',
  ],
  ['A new hull costs 20,000 dollars, and that is a fair price.', 'A new hull costs 20,000 dollars'],
  ['And how I teach my students, let us begin with that one.', 'How I teach my students'],
  [
    'His name was Captain Birnie, and he said, we will never see that harbour again.',
    'His name was Captain Birnie',
  ],
  [
    'Last week I found four cans of chickpeas that I had forgotten about.',
    'Last week I found four cans of chickpeas',
  ],
  [
    'You can tell that a chain is worn out when you can lift it off the front ring.',
    'You can tell that a chain is worn out',
  ],
  [
    'On Monday morning I usually put on my old brown shoes and walk slowly around the block.',
    'On Monday morning I usually put on my old brown shoes…',
  ],
])('a clip that says "%s" is called "%s"', (text, title) => {
  expect(titlesIn(timedWordsOf(text, 0))).toEqual([title])
})

test('a clip that opens with a question is not called by a later one', () => {
  // The same question is used in both cases, so only what comes before it can decide whether it
  // becomes the title.
  const repair = 'Do you repair electric bikes with broken motors too? Yes.'
  const first = (text: string) => titlesIn(timedWordsOf(text, 0))[0]
  expect(first(`Were you ever cheated? Once. ${repair}`)).toBe('Were you ever cheated?')
  expect(first(`It was late. ${repair}`)).toMatch(/^Do you repair/)
})

test('a line that was hardly understood names no clip where another one tells something', () => {
  const words = timedWordsOf(
    'What does a good use by sickle cast? Cheap ones are trouble. Right.',
    0,
  )
  const unsure = words.map((word) =>
    /sickle|cast/.test(word.text) ? { ...word, sureness: 0.3 } : word,
  )
  // The eight words of the slice are exactly the misheard question. With nothing else to choose
  // from it still gives the title, so low sureness ranks a line lower but never leaves a clip
  // nameless.
  const titles = [words, unsure, unsure.slice(0, 8)].map((heard) => titlesIn(heard)[0])
  const misheard = 'What does a good use by sickle cast?'
  expect(titles).toEqual([misheard, 'Cheap ones are trouble', misheard])
})

test('clips of an interview end where an answer ends, not where their length is best', () => {
  const answer = (subject: string): string =>
    `That was the ${subject}, and it was a long day. I had not slept since the night before. Then somebody opened the door and let it out. We looked for it until the evening. It was in my own bed.`
  let at = 0
  const turns = ['goat', 'dog', 'hen', 'cat', 'pony', 'pig'].flatMap((subject) =>
    [`And what about the ${subject}?`, answer(subject)].map((text, turn) => {
      const words = timedWordsOf(text, at)
      // An answer follows its question after 400 ms, and the next question comes 900 ms after the
      // answer. No word is marked as the asker's here, so the text and these pauses are all that
      // shows the turns.
      at = words.at(-1)!.end + (turn === 0 ? 400 : 900)
      return words
    }),
  )
  const speech = { words: turns.flat(), durationMs: at }
  // Questions and answers alternate, so the odd turns are the answers.
  const answered = turns.filter((_, turn) => turn % 2 === 1).map((words) => words.at(-1)!.end)
  for (const count of [1, 2, 3, 4]) {
    const ends = spokenMomentsOf(speech, count).map(({ endMs }) =>
      answered.some((end) => Math.abs(endMs - end) < 400),
    )
    expect(ends).toEqual(Array.from({ length: count }, () => true))
  }
})

test('a clip goes on to no goodbye, although nobody speaks after it', () => {
  const said = [
    [0, 'Welcome to our little kitchen.'],
    [2_500, 'Why did breakfast change?'],
    [4_800, 'Nobody read the old menu.'],
    [7_000, 'Now it costs six dollars.'],
    [9_100, 'Thank you!'],
  ] as const
  const words = said.flatMap(([at, text]) => timedWordsOf(text, at))
  // Seven seconds from the question at 2.5 s would reach 9.5 s, into the "Thank you!" that begins
  // at 9.1 s; the clip has to stop short of it.
  const asked = askedOf('Find clips of 7 seconds about breakfast prices')
  const [moment] = spokenMomentsOf({ words, durationMs: 12_500 }, 1, asked)
  expect(moment!.endMs).toBeLessThan(9_100)
})

test('a story about a topic is told to its end, though it is named only once', () => {
  const before = timedWordsOf(`${FILLER} ${FILLER}`, 0)
  // Only the first sentence names the oven; the rest speaks of "it" or of other things. The two
  // seconds of silence on either side are what sets the story off from the filler.
  const told =
    'Then I bought an oven. It was too wide for the door. So we took out a window. We took out a wall as well. Who needs a wall? Of course it rained. It rained all day. In the evening it stood in its place. I switched it on. The whole street went dark. The neighbours came with candles. We ate cheese until midnight.'
  const story = timedWordsOf(told, before.at(-1)!.end + 2_000)
  const after = timedWordsOf(`${FILLER} ${FILLER}`, story.at(-1)!.end + 2_000)
  const speech = { words: [...before, ...story, ...after], durationMs: after.at(-1)!.end }
  const [moment] = spokenMomentsOf(speech, 1, askedOf('1 clip about the oven'))
  // A precision of -3 allows a difference of less than 500 ms.
  expect(moment!.startMs).toBeCloseTo(story[0]!.start, -3)
  expect(moment!.endMs).toBeCloseTo(story.at(-1)!.end, -3)
})

test('where the wanted length leaves no room, the longest sentence is no better for it', () => {
  // Replacing the first full stop joins two fillers into one long sentence, and a third follows as
  // a short one.
  const words = timedWordsOf(`${FILLER.replace('.', `, ${FILLER}`)} ${FILLER}`, 0)
  // Least and most are equal and the best length lies outside them, so no sentence can fit
  // exactly; the short one still has to win.
  const length = { phrase: '', leastMs: 4_500, bestMs: 4_750, mostMs: 4_500 }
  const [moment] = spokenMomentsOf({ words, durationMs: words.at(-1)!.end }, 1, { length })
  expect(moment!.endMs - moment!.startMs).toBeLessThan(7_000)
})

test('without a single whole sentence of that length, the speech is taken as it is', () => {
  const words = timedWordsOf('Hi there', 0)
  // Three clips are asked for, but two words without a full stop give just one, and no words at
  // all give none.
  expect(spokenMomentsOf({ words, durationMs: 2_000 }, 3)).toMatchObject([{ title: 'Hi there' }])
  expect(spokenMomentsOf({ words: [], durationMs: 2_000 }, 3)).toEqual([])
})

test('an hour without a full stop still gives clips of the length that was asked for', () => {
  // Every seventh word is "bread" and the others are "and", so there is no punctuation to end a
  // clip at.
  const talk = Array.from({ length: 9_000 }, (_, index) => (index % 7 ? 'and' : 'bread')).join(' ')
  const words = timedWordsOf(talk, 0)
  const durationMs = words.at(-1)!.end
  const moments = spokenMomentsOf({ words, durationMs }, 3, askedOf('3 clips under a minute'))
  expect(moments).toHaveLength(3)
  for (const { startMs, endMs } of moments) expect(endMs - startMs).toBeLessThan(61_000)
})

test('no clip goes on after the film, or from one call to another minutes later', () => {
  const words = timedWordsOf('This is the very last sentence of a long evening.', 0)
  // The film ends 100 ms before its last word does, and the clip's end has to be held to the
  // film's.
  const durationMs = words.at(-1)!.end - 100
  expect(spokenMomentsOf({ words, durationMs }, 1)).toMatchObject([{ endMs: durationMs }])
  // More than eight minutes lie between the two calls. Neither a clip across that gap nor one of a
  // single call is wanted, so the result is empty.
  const calls = [...timedWordsOf('Hello there!', 0), ...timedWordsOf('Bye!', 500_000)]
  expect(spokenMomentsOf({ words: calls, durationMs: 600_000 }, 3)).toEqual([])
})

test('what only the one who asks names is found, though the answer is longer than the clip', () => {
  const talk = [
    'Where did you grow up?',
    'In a small village by the sea. We had 9 goats, and one of them could open doors.',
    'Everybody here still talks about the marathon. How was that?',
    'My neighbour had given me his old shoes, and they were too small, so after 2 hours I could not feel my toes, and a little girl gave me a banana, and I cried until the next village.',
    'What came next?',
    'I opened a bakery. Nobody came for 3 weeks. Then it rained, and everybody came at once.',
  ]
  let at = 0
  const words = talk.flatMap((text, turn) => {
    // Even turns belong to the asker, and only such a turn says "marathon"; the answer never
    // repeats it.
    const said = timedWordsOf(text, at + 300).map((word) => ({
      ...word,
      isOfAsker: turn % 2 === 0,
    }))
    at = said.at(-1)!.end
    return said
  })
  const asked = askedOf('1 clip about the marathon, 8 seconds')
  const [moment] = spokenMomentsOf({ words, durationMs: at }, 1, asked)
  const said = words.filter(({ start, end }) => start >= moment!.startMs && end <= moment!.endMs)
  // The clip opens with the asker's words that name the topic and runs to the answer's last word,
  // although that takes longer than the 8 seconds asked for.
  expect([said[0]!.text, said.at(-1)!.text]).toEqual(['Everybody', 'village.'])
})

test('in lively talk a clip ends where the other one asks again, though nobody leaves a pause', () => {
  const talk = [1, 2, 3, 4, 5].flatMap((day) => [
    { text: `And what came on day ${day}?`, isOfAsker: true },
    {
      text: `On day ${day} we walked along the river. It rained a little, and we sang. Then we slept.`,
    },
  ])
  let at = 0
  const words = talk.flatMap(({ text, isOfAsker }) => {
    // Just 50 ms lie between turns, so a pause tells nothing about where one speaker stops.
    const said = timedWordsOf(text, at + 50).map((word) => ({ ...word, isOfAsker }))
    at = said.at(-1)!.end
    return said
  })
  for (const count of [1, 2, 3, 4]) {
    for (const { endMs } of spokenMomentsOf({ words, durationMs: at }, count)) {
      const next = words.find(({ start }) => start >= endMs - 20)
      expect([count, next?.isOfAsker ?? true]).toEqual([count, true])
    }
  }
})
