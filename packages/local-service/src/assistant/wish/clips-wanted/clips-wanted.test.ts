/*
 * Feeds messages to `wishOfClips` and checks what becomes of three finished clips, mostly by way
 * of a short line of text. `outcomeOf` plays a talk message by message, handing each wish on to
 * the next, and `outcomeTold` writes the last wish down as that line. Later tests replace single
 * lookups in the shared facts, such as shapes or likenesses, to steer what a message can be taken
 * to mean. Where several clips may be meant, they expect `isOfUnknown` instead of a plan.
 */
import { expect, test } from 'vitest'

import { askedOf } from '../../../requests/index.ts'
import type { Results } from '../facts.ts'
import { BAKERS, finishedClips, SENTENCE_MS } from '../testing/finished-clips.ts'
import type { Wish } from '../wish.ts'
import { wishOfClips } from './clips-wanted.ts'

/**
 * The order of the keys counts: the ring is number 1, the roof number 2 and the goat, added last,
 * number 3. "The last one" and "can number 3 be replaced?" both rest on that.
 */
const { made: MADE, facts: FACTS } = finishedClips({
  ...BAKERS,
  goat: ['We bought a goat for the orchard.', 'She ate the laundry first.', 'Then the hat.'],
})

/** What becomes of the clips that are there, and how many others come */
function outcomeOf(texts: string[], facts = FACTS): string {
  // Each message works on the wish that the one before it left, so "no, the goat" can correct
  // "make the roof wide". Where `wishOfClips` gives nothing, the earlier wish stays as it was.
  const wish = texts.reduce<Wish>((earlier, text, at) => {
    // `texts` holds just the messages before this one, so it is empty for the first. `from` stays
    // the set of finished clips, however far the plan has moved on.
    const talk = { texts: texts.slice(0, at), from: MADE.made! }
    return wishOfClips({ ...earlier, talk, latest: undefined }, text, facts) ?? earlier
  }, MADE)
  return outcomeTold(wish)
}

/**
 * Writes a wish as one entry for each clip, parted by commas. A finished set is told by its ids
 * alone, so a clip that was taken out is simply absent: "drop the roof" gives "ring, goat". In an
 * open plan, a clip on its way out is still listed, as in "roof goes".
 */
function outcomeTold(wish: Wish): string {
  if (wish.isDone) return wish.made!.join(', ')
  const told = wish.clips!.map(({ projectId, becomes, aspect, lasting, cut, isBeside }) => {
    // A clip's own shape goes before that of the whole wish. Kept and replaced clips tell no
    // shape, which is why an untouched `wide` stays a bare "wide" although it is 16:9.
    const shape = /changed|new/.test(becomes) && (aspect ?? wish.aspect)
    // The upright shape is left out as the usual one, so "goat 16:9 lasting" names its shape and
    // an upright goat would read "goat lasting". Of a length it says that there is one, not how
    // long: 10 and 12 seconds both read "lasting".
    const look = [
      shape !== '9:16' && shape,
      lasting && 'lasting',
      cut && 'cut',
      isBeside && 'beside',
    ]
    // New clips have no `projectId` and are told as "another". Parts that don't apply are false or
    // undefined, and the filter drops them before the rest is joined.
    return [projectId ?? 'another', becomes === 'replaced' && 'goes', ...look]
      .filter(Boolean)
      .join(' ')
  })
  return told.join(', ')
}

// Each row is spread into the arguments of the test, so the messages of one talk need an array of
// their own. "Too" or "also" makes a second version, told as "beside", while the same order
// without it changes the clip itself. In longer talks the last message may add to the plan, narrow
// it or take back a part of it.
test.each([
  [['the first two in landscape'], 'ring 16:9, roof 16:9, goat'],
  [['the goat as a square too, but keep the tall one'], 'ring, roof, goat 1:1 beside'],
  [['I would like the goat a second time, square'], 'ring, roof, goat 1:1 beside'],
  [['the goat wide for the telly. Keep the tall one for phones'], 'ring, roof, goat 16:9 beside'],
  [['the goat one wide for a friend, keep mine as is tho'], 'ring, roof, goat 16:9 beside'],
  [['Ring + goat also 1:1.'], 'ring 1:1 beside, roof, goat 1:1 beside'],
  [['make the roof one shorter', 'Goat also 1:1.'], 'ring, roof lasting, goat 1:1 beside'],
  [['the goat one square, keep the rest as is'], 'ring, roof, goat 1:1'],
  [['now bin the ring one and the goat one'], 'roof'],
  [['make the roof one shorter'], 'ring, roof lasting, goat'],
  [['all of them 20 seconds at most, and square'], 'ring 1:1, roof 1:1, goat 1:1'],
  [['swap the last one for something else'], 'ring, roof, goat goes, another'],
  [['can number 3 be replaced?'], 'ring, roof, goat goes, another'],
  [
    ['lose number 3 and give me something shorter for it'],
    'ring, roof, goat goes, another lasting',
  ],
  [
    ['drop the roof one and bring something shorter in its place'],
    'ring, roof goes, goat, another lasting',
  ],
  [['bin the third, something else instead'], 'ring, roof, goat goes, another'],
  [['one more, and the ring wide'], 'ring 16:9, roof, goat, another'],
  [['drop the roof'], 'ring, goat'],
  [['make the roof wide', 'no, the roof one square'], 'ring, roof 1:1, goat'],
  [
    ['the goat one wide too', 'no. the goat one wide, and the roof one 10 seconds'],
    'ring, roof lasting, goat 16:9 beside',
  ],
  [['make the roof wide', 'no, the goat'], 'ring, roof, goat 16:9'],
  [['make the roof wide', 'and the ring too'], 'ring 16:9, roof 16:9, goat'],
  [['thanks, they are lovely'], 'ring, roof, goat'],
  [
    ['all of them 10 seconds', 'no, only the ring and the goat'],
    'ring lasting, roof, goat lasting',
  ],
  [['the first two wide', 'not the ring. I mean the last two'], 'ring, roof 16:9, goat 16:9'],
  [
    ['all of them 10 seconds', 'I never said the goat should be shorter'],
    'ring lasting, roof lasting, goat',
  ],
  [['all of them 10 seconds', 'the goat stays as it is!'], 'ring lasting, roof lasting, goat'],
  [['all of them square', "we don't need a square one of the goat"], 'ring 1:1, roof 1:1, goat'],
  [
    ['all of them 10 seconds', "No, only the goat one, the other two don't need to be shorter"],
    'ring, roof, goat lasting',
  ],
  [['all of them 10 seconds', 'only the goat one 10 seconds'], 'ring, roof, goat lasting'],
  [['the first two wide', 'goat 10 seconds'], 'ring 16:9, roof 16:9, goat lasting'],
  [['the roof one 10 seconds', 'and everything else wide'], 'ring 16:9, roof lasting, goat 16:9'],
  [['one more about the van', 'no, without the van'], 'ring, roof, goat'],
  [['one more about the van', 'the new one 5 seconds'], 'ring, roof, goat, another lasting'],
])('%j leads to %s', (texts, outcome) => {
  expect(outcomeOf(texts)).toBe(outcome)
})

// Single messages, in which most of the work is to tell who "the others", "that one" or "those"
// are. Clips that are there keep their order and new ones follow them, so a swap reads "roof goes,
// goat, another". Totals are counted against the three that exist: "make it five" adds two, and
// "the same number again" adds three.
test.each([
  ['The goat is lovely. The other two 10 seconds each', 'ring lasting, roof lasting, goat'],
  ['10 seconds each, but the goat one can stay long', 'ring lasting, roof lasting, goat'],
  ['Throw out the roof one. The others 10 seconds', 'ring lasting, roof goes, goat lasting'],
  ['The goat made my mother laugh! Could you swap the roof one', 'ring, roof goes, goat, another'],
  ["The lady in Canada doesn't want to be in it, please take her out", 'ring cut, roof, goat'],
  [
    "The ring one is great, the other two he'd rather have others",
    'ring, roof goes, goat goes, another, another',
  ],
  [
    'The last two do nothing for me, could I see different ones? Perhaps the oven',
    'ring, roof goes, goat goes, another, another',
  ],
  [
    'I only like the goat, replace the others, one of them with the oven',
    'ring goes, roof goes, goat, another, another',
  ],
  [
    'swap the ring and the roof for the oven, the other one stays',
    'ring goes, roof goes, goat, another',
  ],
  ["I'd like five altogether, please add the oven", 'ring, roof, goat, another, another'],
  [
    'the goat one is dull, could i get another one there? the one with the oven maybe',
    'ring, roof, goat goes, another',
  ],
  [
    'Something else than the first two please, the oven for instance',
    'ring goes, roof goes, goat, another, another',
  ],
  [
    'none of these made my kids laugh, three others please',
    'ring goes, roof goes, goat goes, another, another, another',
  ],
  ['one more, and the oven', 'ring, roof, goat, another, another'],
  ['one more about the oven and the horse', 'ring, roof, goat, another'],
  ['we need one for saturday and one for sunday', 'ring, roof, goat, another, another'],
  ["We need a few more, let's say three", 'ring, roof, goat, another, another, another'],
  ['make it five', 'ring, roof, goat, another, another'],
  [
    'Those are lovely, now the same number again, but sad ones',
    'ring, roof, goat, another, another, another',
  ],
  [
    'She likes the goat and nothing else, so get me two others for those, one of them with the oven',
    'ring goes, roof goes, goat, another, another',
  ],
  ['a couple more, and the goat wide', 'ring, roof, goat 16:9, another, another'],
  ['One more about the van, about 5 seconds', 'ring, roof, goat, another lasting'],
  [
    'Beautiful. Two more please, one with the oven, the other one is up to you',
    'ring, roof, goat, another, another',
  ],
  [
    'Throw out the roof one. And all of them have to be wide for the shop',
    'ring 16:9, roof goes, goat 16:9',
  ],
  ['first and third 10 seconds second wide', 'ring lasting, roof 16:9, goat lasting'],
  [
    'roof shorter, plus one more about the van, 5 seconds',
    'ring, roof lasting, goat, another lasting',
  ],
  [
    'could I have them in widescreen? And one more about the van',
    'ring 16:9, roof 16:9, goat 16:9, another 16:9',
  ],
  ['and the goat film?? needs to be under 10 sec', 'ring, roof, goat lasting'],
  ['10 seconds each, but not the goat', 'ring lasting, roof lasting, goat'],
  ['make them wide, all bar the goat one', 'ring 16:9, roof 16:9, goat'],
  [
    'could you make them square, and one more about the van',
    'ring 1:1, roof 1:1, goat 1:1, another 1:1',
  ],
  ["the ring one can go now. what's left should be square", 'ring goes, roof 1:1, goat 1:1'],
  ['ring one square too please, and the roof a bit shorter', 'ring 1:1 beside, roof lasting, goat'],
  ['number one shorter, number three too', 'ring lasting, roof, goat lasting'],
  ['I love the goat one. can it be wide?', 'ring, roof, goat 16:9'],
  ['last thing, need the ring one n the goat one square', 'ring 1:1, roof, goat 1:1'],
  [
    'The ring one and the goat one go on a bit, my lot fall asleep. 10 secs each tops',
    'ring lasting, roof, goat lasting',
  ],
  ['haha the ring 😂 my boss wants that one square', 'ring 1:1, roof, goat'],
  ['The goat is on our front page, so that one has to be square', 'ring, roof, goat 1:1'],
  ['ring goat 10 seconds each', 'ring lasting, roof, goat lasting'],
  ['goat n ring wide pls', 'ring 16:9, roof, goat 16:9'],
  ['1 and 3 are too long. make the two of them shorter', 'ring lasting, roof, goat lasting'],
  ['all square, but the last one wide', 'ring 1:1, roof 1:1, goat 16:9'],
  [
    'lovely. now do 2 in widescreen, the van one and the oven',
    'ring, roof, goat, another 16:9, another 16:9',
  ],
  [
    '10 seconds each for the van and the oven',
    'ring, roof, goat, another lasting, another lasting',
  ],
  ['love them!! goat n ring under 10 secs, the roof can stay', 'ring lasting, roof, goat lasting'],
  [
    'The fair would like the goat film, and they can only play up to 10 seconds',
    'ring, roof, goat lasting',
  ],
  ['the others shorter, like the ring. keep the jokes', 'ring, roof lasting, goat lasting'],
  [
    'The roof is too sad for our guests. Could you put one about the van in its place?',
    'ring, roof goes, goat, another',
  ],
])('of several clips, %j changes those that it means', (text, outcome) => {
  expect(outcomeOf([text])).toBe(outcome)
})

test.each([
  ['throw out the upright ring one', 'wide, roof'],
  ['the wide ring one has to go', 'ring, roof'],
  ['make the wide one shorter', 'ring, wide 16:9 lasting, roof'],
  ['all the upright ones 10 seconds max', 'ring lasting, wide, roof lasting'],
  ['uprights 10 seconds. the wide one can stay long', 'ring lasting, wide, roof lasting'],
  ["we don't need the ring one in wide", 'ring, roof'],
  ['all upright ones out', 'wide'],
  ['the two for our phones 10 seconds at most', 'ring lasting, wide, roof lasting'],
])('of a story that is there in two shapes, %j means one', (text, outcome) => {
  const { ring, roof } = BAKERS
  const { made, facts } = finishedClips({ ring, wide: ring, roof })
  // Only `wide` lies down; the two others are upright, so "all upright ones out" has to leave
  // `wide` alone.
  const resultsOf = (ids: string[]): Results => {
    const results = facts.resultsOf(ids)
    return { ...results, shapes: ids.map((id) => (id === 'wide' ? '16:9' : '9:16')) }
  }
  // Both shapes answer with the parts of `ring`, which makes them two versions of one story
  // instead of two stories that happen to say the same.
  const partsOf = (id: string) => facts.partsOf(id === 'wide' ? 'ring' : id)
  const there = { ...made, results: resultsOf(made.made!) }
  expect(outcomeTold(wishOfClips(there, text, { ...facts, resultsOf, partsOf })!)).toBe(outcome)
})

test('whoever meant the other version of a clip gets that one changed instead', () => {
  const { ring, roof } = BAKERS
  const { made, facts } = finishedClips({ ring, wide: ring, roof })
  // Both versions have the same title here, so nothing but the shape can tell which of them is
  // meant.
  const resultsOf = (ids: string[]): Results => ({
    ...facts.resultsOf(ids),
    titles: ids.map((id) => (id === 'roof' ? 'The roof' : 'The ring')),
    shapes: ids.map((id) => (id === 'wide' ? '16:9' : '9:16')),
  })
  const partsOf = (id: string) => facts.partsOf(id === 'wide' ? 'ring' : id)
  const own = { ...facts, resultsOf, partsOf }
  const there = { ...made, results: resultsOf(made.made!) }
  const plan = wishOfClips(there, 'all the upright ones 10 seconds max', own)!
  // The first message plans "ring lasting, wide, roof lasting". The correction moves the ring's
  // new length over to `wide`, and the roof, of which it says nothing, has to keep its own.
  const next = wishOfClips(plan, 'sorry, I meant the wide one', own)!
  expect(outcomeTold(next)).toBe('ring, wide 16:9 lasting, roof lasting')
})

test.each(['how much is that?', 'price?', 'and the ring stays, right?'])(
  '“%s” changes nothing of an open plan',
  (question) => {
    // What is told so strongly is easily taken to be wanted, too.
    const facts = { ...FACTS, kindsOf: () => new Float32Array(6).fill(2) }
    const texts = ['all but the last one 12 seconds', question]
    // This is what the first message alone leads to. Even "and the ring stays, right?" must not
    // take back the ring's shorter length.
    expect(outcomeOf(texts, facts)).toBe('ring lasting, roof lasting, goat')
  },
)

test('who keeps a clip by other words than it says keeps just that one, or is asked which it is', () => {
  const text = 'The one with the clumsy uncle is lovely, leave it. The other two 10 seconds'
  // One likeness for each clip, in the order ring, roof, goat. With 5 against 0 and 1 the ring is
  // clearly the one with the uncle, so it is kept and the two others are shortened. Any other name
  // finds nothing.
  const meantIn = (name: string): number[] => (/uncle/.test(name) ? [5, 0, 1] : [])
  const next = wishOfClips(MADE, text, { ...FACTS, meantIn })!
  expect(outcomeTold(next)).toBe('ring, roof lasting, goat lasting')
  // The same message without that lookup: no clip can be matched to the uncle, so it has to be
  // asked which one stays.
  expect(wishOfClips(MADE, text, FACTS)!.latest).toMatchObject({ isOfUnknown: true })
})

test('where nobody can tell which clip another one is to replace, none goes', () => {
  const text = "The pub one isn't for our guests. Could you put the van in its place?"
  // "The roof is too sad for our guests" names its clip and lets the roof go. No clip here tells
  // of a pub, so the wish is marked as unclear before any plan is made.
  expect(wishOfClips(MADE, text, FACTS)!.latest).toMatchObject({ isOfUnknown: true })
})

// The numbers are likenesses of ring, roof and goat, and `undefined` means that it is asked which
// clip goes. 2, 1 and 3 lie too close together and three zeros point nowhere, while 5 against 0
// and 1 takes out the ring. "The goat one" needs no likeness, since the clip is found by its own
// name.
test.each([
  ['drop the one with the snowstorm', [2, 1, 3], undefined],
  ['drop the trailer', [0, 0, 0], undefined],
  ['drop the one with the clumsy uncle', [5, 0, 1], 'roof, goat'],
  ['lose the goat one', [0, 0, 0], 'ring, roof'],
])('“%s” takes a clip out only where one surely means that', (text, likenesses, left) => {
  const next = wishOfClips(MADE, text, { ...FACTS, meantIn: () => likenesses })!
  expect(next.latest!.isOfUnknown ? undefined : outcomeTold(next)).toBe(left)
})

test('a new clip is none of what the same message refuses', () => {
  const { clips, shows, request } = wishOfClips(MADE, 'two more, but not the trumpet one', FACTS)!
  expect(clips!.filter(({ becomes }) => becomes === 'new')).toHaveLength(2)
  // The refusal has to hold twice: in the parts picked for the new clips, and in the request,
  // which bars "the trumpet" without the "one" of the message.
  expect(shows!.map(FACTS.saidWithin).join()).not.toContain('trumpet')
  expect(askedOf(request).barred.map(({ phrase }) => phrase)).toEqual(['the trumpet'])
})

test('where no clip tells of somebody, it is asked which one shows them', () => {
  // The same sentence for two words: no clip tells of a colleague, so it is asked, but "goat"
  // leads to the goat clip and leaves nothing open.
  const wishAfter = (person: string) =>
    wishOfClips(MADE, `My ${person} is shy, so the one with her has to go`, FACTS)!
  expect(wishAfter('colleague').latest).toMatchObject({ isOfUnknown: true })
  expect(wishAfter('goat').latest!.isOfUnknown).toBeUndefined()
})

test('a clip loses the sentence that somebody wants gone, and no other', () => {
  const text = 'in the ring one, take out the sentence about Canada'
  const { clips } = wishOfClips(MADE, text, FACTS)!
  // `parts` are the stretches that stay, not those that go: here the first two sentences, as one
  // piece. Since the cuts of all clips are gathered, this also shows that no other clip was cut.
  expect(clips!.flatMap(({ cut }) => cut?.parts ?? [])).toEqual([
    { startMs: 0, endMs: 2 * SENTENCE_MS },
  ])
})

test.each(['the lady in Canada is missing in the ring one', 'the goat clip needs the laundry'])(
  'nothing is lost that a clip already shows: %j',
  (text) => {
    // The goat clip already says that she ate the laundry, so asking for it must not open a plan
    // or cut anything: the set stays finished.
    expect(wishOfClips(MADE, text, FACTS)!.isDone).toBe(true)
  },
)

test('whatever else a message may mean leads to another outcome each', () => {
  const unclear = [
    'the ring one for the telly in our hall, lying down',
    'the goat in square for our website',
    'the roof is a bit much',
    'another one, and not the goat',
  ]
  const offered = unclear.map((text) => {
    const { others } = wishOfClips(MADE, text, FACTS)!.ways!
    // `undefined` stands for the likeliest reading, which comes first. Each outcome offered beside
    // it is then handed back as the chosen one, as if somebody had picked it.
    const outcomes = [undefined, ...others.map(({ outcome }) => outcome)].map((chosen) =>
      outcomeTold(wishOfClips(MADE, text, FACTS, chosen)!),
    )
    // Two ways that end in the same clips would be no choice at all, so each told outcome may
    // occur once.
    expect(new Set(outcomes).size).toBe(outcomes.length)
    return others.length
  })
  // Without this, the test would also pass if no message were ever offered a second way.
  expect(Math.max(...offered)).toBeGreaterThan(0)
})

/**
 * Each sentence counts as `SENTENCE_MS` long, so its place in the list gives its time. The dog
 * line is fifth and the rib last, which means that neither survives if the story is just cut off
 * early.
 */
const WEDDING = [
  'I was booked for a wedding in Wales once.',
  'The best man had lost his voice, so I read his speech.',
  'It said, and then of course there was Sandra.',
  "The bride's name was Ellie.",
  'So I said, there was Sandra, the dog, what a good dog.',
  'And the whole tent went, ahh.',
  'The groom hugged me so hard that he cracked a rib.',
]

test.each([
  ['wedding one drags. get it under 30 secs but the dog line has to land', 'what a good dog'],
  ['20 secs max please. the cracked rib must land', 'cracked a rib'],
])('a story is shortened around what has to stay: %j', (text, staying) => {
  const { made, facts } = finishedClips({ wedding: WEDDING })
  const { parts } = wishOfClips(made, text, facts)!.clips![0]!.cut!
  // A sentence is shown if its start lies within a part that stays. A part from 0 to 2 *
  // `SENTENCE_MS` shows the sentences at 0 and 1, but not the one at 2, because the end is
  // exclusive.
  const shown = WEDDING.filter((_, at) =>
    parts.some(({ startMs, endMs }) => startMs <= at * SENTENCE_MS && endMs > at * SENTENCE_MS),
  )
  // The line that has to stay must not stand all alone, and at least two of the seven sentences
  // must go, or nothing much was shortened.
  expect(shown.length).toBeGreaterThan(1)
  expect(shown.length).toBeLessThanOrEqual(5)
  expect(shown.join(' ')).toContain(staying)
})
