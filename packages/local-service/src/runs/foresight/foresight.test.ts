/*
 * Runs foresight on made-up films and compares which stories a plan shows, what it remarks and
 * what it offers besides. The usual film has four stories in slots of equal length, so a start
 * time tells which story a clip shows. What foresight would look up elsewhere, such as likeness,
 * clips made before and projects, is given by small fakes. Most cases go through one helper that
 * builds these, runs the order and boils the plan down to counts, topics and story places. Several
 * cases feed a plan's brief back in, to see that what was told is what gets made.
 */
import { type ForeseenResult, partsTelling } from '@kavrix/service-records'
import { expect, test } from 'vitest'

import type { LikelyPassage } from '../../choosing/index.ts'
import { filmWordOf } from '../../film-names/film-words.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import { timedWordsOf } from '../../media/speech.ts'
import type { StoredProject } from '../../projects/stored-project.ts'
import { askedOf, type PlanLine, withPlanLines } from '../../requests/index.ts'
import type { Named } from '../asked/named.ts'
import { type Brief, briefIn, type PlannedClip } from '../brief.ts'
import type { Shown } from '../record/changed-clips.ts'
import type { Taken } from '../record/taken.ts'
import { newStoriesIn, resultsForeseenIn } from './foreseen-results.ts'
import { createForesight } from './foresight.ts'

/**
 * Stories go by their place here: 0 is the oven, 1 the dog and its passport, 2 the bank, 3 the
 * roof. Tests rely on which words share a story, such as "passport" with "picture" and "school"
 * with "drawing", so a changed sentence may change what they prove.
 */
const STORIES = [
  'I bake at night. The oven is old, and the whole street can smell it. Nobody minds.',
  'My dog has a passport. They made him sit still for the picture. He hated every second of it.',
  'The bank closed on a Monday. We had nine hundred left, and I counted it twice. It was a long week.',
  'Our roof blew off in March. It landed on the school, and they sent it back with a drawing on it.',
]
const STORY_MS = 12_000
/**
 * Words begin 500 ms into their slot, so those of story 2 start at 24,500. The slot is counted by
 * index, which lets an empty story stand for silence that a longer one before it may run into.
 */
const heardOf = (stories: string[]): HeardVideo => {
  const words = stories.flatMap((story, at) => timedWordsOf(story, at * STORY_MS + 500))
  const source = { mediaId: 'talk', fileName: 'talk.mp4', durationMs: stories.length * STORY_MS }
  return { source: source as StoredMedia, hearing: { kind: 'heard', words } }
}
const TALK = heardOf(STORIES)
/**
 * Story 1 is 12,000 to 23,000: it begins half a second before its first word and leaves out the
 * last second of the slot, so that neighbours never touch.
 */
const partOf = (at: number): Taken => {
  return { mediaId: 'talk', startMs: at * STORY_MS, endMs: (at + 1) * STORY_MS - 1_000 }
}

/** Which stories mean a topic, and how much */
type Likely = Record<string, [story: number, likeness: number][]>
type Known = {
  likely?: Likely
  taken?: Taken[]
  shown?: Shown
  named?: Partial<Named>
  projects?: StoredProject[]
  /** Further films of the conversation */
  films?: HeardVideo[]
}

/**
 * Answers in the order of the topics, as callers match both by index, and a phrase that isn't
 * listed gets an empty list. The passages stay in the order given, so the likeliest goes first.
 * With money: [[2, 9]] it is 24,000 to 27,000, quoted as "The bank closed on a Monday", with the
 * whole story around it.
 */
const meaningsOf = (likely: Likely): Meanings => ({
  passagesAbout: async (topics) =>
    topics.map(({ phrase }) =>
      (likely[phrase] ?? []).map(([at, likeness]): LikelyPassage => {
        const around = partOf(at)
        const quote = STORIES[at]!.split('.')[0]!
        return { ...around, endMs: around.startMs + 3_000, quote, likeness, around }
      }),
    ),
})

const PLAIN = {
  goal: 'CLIPS',
  format: { aspect: '9:16' },
  outputs: 1,
  language: 'en',
  platforms: [],
  media: ['talk'],
  tier: 'standard',
}

/**
 * Topic and place count as named unless a test says otherwise. With both set, openedFor changes
 * nothing, so a request that isn't met stays that way instead of being opened to anything.
 */
async function foretold(brief: Partial<Brief>, known: Known = {}, video = TALK) {
  const { likely = {}, taken = [], shown, named = {}, projects = [], films = [] } = known
  const foresee = createForesight({
    deliveredIn: () => taken,
    changedClipsOf: () => shown,
    meanings: meaningsOf(likely),
    projects: { allOf: () => projects },
    hearingsOf: (mediaIds) => films.filter(({ source }) => mediaIds.includes(source.mediaId)),
  })
  const whole = { ...PLAIN, ...brief } as Brief
  const order = {
    userId: 'sam',
    conversationId: 'c',
    brief: whole,
    films: ['talk', ...films.map(({ source }) => source.mediaId)],
  }
  const plan = await foresee(order, [video], { topic: true, place: true, ...named })
  // Read from the brief that comes back, not from the one put in: a correction writes its lines
  // into the request, and a topic that it ends is gone from here.
  const { wanted, places } = askedOf(plan.brief.request)
  const card = plan.nothing?.card as { options?: { label: string }[] } | undefined
  // A plan with nothing to show still has the outputs it was asked for, so it is counted as 0. The
  // 500 ms let a clip begin a little before its slot: a start at 11,700 gives 12,200 / 12,000,
  // which is still story 1.
  return {
    ...plan,
    outputs: plan.nothing ? 0 : plan.brief.outputs,
    about: wanted.map(({ phrase }) => phrase),
    places,
    shownAt: plan.moments.map(({ startMs }) => Math.floor((startMs + 500) / STORY_MS)),
    options: card?.options?.map(({ label }) => label),
  }
}

// No clip is found for the polar bears, so withFewer ends that topic and lowers the outputs to 3 -
// 1 = 2. The passport is said in story 1, while money is found in story 2 by its likeness alone.
test('of a list, what nothing is about is left out and told, and what is told in other words is quoted', async () => {
  const likely: Likely = { money: [[2, 7]], 'polar bears': [[3, 2]] }
  const request = '3 clips, one about the passport, one about money, one about polar bears'
  const plan = await foretold({ request, outputs: 3 }, { likely })
  expect([plan.outputs, plan.about, plan.shownAt.toSorted()]).toEqual([
    2,
    ['the passport', 'money'],
    [1, 2],
  ])
  expect(plan.remarks).toEqual([expect.stringMatching(/^This plan doesn't have “polar bears”/)])
})

// Story 1 is shown in both cases. What differs is the runner-up: 8.8 beside 9 leaves a doubt, 3
// beside 9 leaves none.
test.each([
  ['as likely', 8.8, ["I'm not sure which part is about “polar bears”: this one comes closest."]],
  ['far less likely', 3, []],
])('who gets what comes closest is told so where another story is %s', async (_, next, remarks) => {
  const likely: Likely = {
    'polar bears': [
      [1, 9],
      [2, next],
    ],
  }
  const plan = await foretold({ request: '1 clip about polar bears' }, { likely })
  expect([plan.shownAt, plan.remarks]).toEqual([[1], remarks])
})

// A first plan tells which two stories are shown, and both then get a likeness of 9, which would
// be doubtful for any other topic. Both orders are tried, so that each of the shown clips is the
// closest once. It stays quiet because topics that stand for a whole film are left out of the
// doubts.
test('nobody is in doubt about a story that may be any of its film', async () => {
  const film = filmWordOf('talk')
  const request = `2 clips, 1 about the passport, and 1 about ${film}`
  const { shownAt } = await foretold({ request, outputs: 2 })
  const alike = shownAt.toReversed().map((at): [number, number] => [at, 9])
  for (const stories of [alike, alike.toReversed()]) {
    const plan = await foretold({ request, outputs: 2 }, { likely: { [film]: stories } })
    expect(plan.remarks).toEqual([])
  }
})

const PLAN = '2 clips of the best moments'
test.each<[string, string, number, number[], PlanLine[]]>([
  ['it is run', PLAN, 2, [], []],
  ['it gets another one', PLAN, 3, [], []],
  ['it has one less', PLAN, 1, [], []],
  ['the first is refused', PLAN, 2, [0], []],
  ['the second is refused', PLAN, 2, [1], []],
  [
    'one of them is to be about something else',
    PLAN,
    2,
    [],
    [['One of them about', 'the passport']],
  ],
])('what a plan has told stays where it was when %s', async (_, request, outputs, out, lines) => {
  // The brief of the first plan is run again as it is, to show that its stories are the clips that
  // get made. After that, the edited plan gets them as what was shown before, with the refused
  // ones named.
  const { brief, shownAt: before } = await foretold({ request, outputs: 2 })
  const shows = newStoriesIn(brief)!
  expect(shows.map(({ title }) => title)).toEqual(
    (await foretold(brief)).moments.map(({ title }) => title),
  )
  const refused = out.map((at) => shows[at]!)
  const next = { request: withPlanLines(request, lines), outputs, shows, refused }
  const { shownAt } = await foretold(next)
  // What has to stay is what wasn't refused, from the front, less one for each added line. With
  // one output that is the first story; with a line about the passport, 2 - 1 = 1 stays and the
  // other is free.
  const staying = before.filter((_, at) => !out.includes(at)).slice(0, outputs - lines.length)
  expect(shownAt).toHaveLength(outputs)
  expect(shownAt).toEqual(expect.arrayContaining(staying))
  // A refused place gets a story that is neither the refused one nor one that stays. So the one
  // that stays can't just move up into the gap.
  for (const at of out) expect([before[at], ...staying]).not.toContain(shownAt[at])
})

// The second run is given every reason to choose otherwise: money now means story 0, and all four
// stories are taken. It still shows 2 and 1, as the brief brings its results along.
test('a run shows what its plan has told, whatever was made since, and whatever it would find by now', async () => {
  const request = '2 clips, one about money, one about the passport'
  const plan = await foretold({ request, outputs: 2 }, { likely: { money: [[2, 9]] } })
  const taken = [0, 1, 2, 3].map(partOf)
  const run = await foretold(plan.brief, { likely: { money: [[0, 9]] }, taken })
  expect(run.shownAt).toEqual([2, 1])
  expect([run.moments, run.remarks]).toEqual([plan.moments, []])
})

/**
 * 12,200 to 18,000 lies inside story 1 and ends before its slot does, so a clip that was fitted to
 * the whole story would be noticed.
 */
const CUT = { startMs: STORY_MS + 200, endMs: STORY_MS + 6_000 }
test.each<[string, string, Partial<Brief>, string[]]>([
  ['its plan leaves out what is said there', '1 clip\nWithout “the passport”', {}, ['dog']],
  ['another story of that place was refused', '1 clip', { refused: [partOf(1)] }, ['dog']],
  ['a new one comes beside it', '1 clip about the oven', { outputs: 2 }, ['dog', '']],
])(
  'a clip that was told where it begins and ends shows just that, also where %s',
  async (_, request, plan, projectIds) => {
    // With one output, the count of cut clips equals what is ordered and onlyCut settles the plan
    // before the request is looked at. With two outputs it doesn't, and the cut has to survive the
    // full way. An empty projectId stands for a new clip.
    const parts = [{ mediaId: 'talk', ...CUT }]
    const shown = { clips: [{ projectId: 'dog', parts, request, cut: { parts: [CUT], told: '' } }] }
    const clips = [{ projectId: 'dog', becomes: 'changed' as const }]
    const { brief } = await foretold({ request, clips, ...plan }, { shown })
    expect(brief.results!.map(({ projectId = '' }) => projectId)).toEqual(projectIds)
    expect(brief.results![0]!.parts).toEqual(parts)
  },
)

test('a clip of which nothing is left gives way to a new one, and its plan says so', async () => {
  const shown = {
    clips: [1, 3].map((at) => ({ projectId: `${at}`, parts: [partOf(at)], request: '2 clips' })),
  }
  // Each of the three sentences of story 1 has one of these words, so leaving them out takes the
  // whole story. Clip 1 is then replaced, and the new one that comes instead is listed after the
  // changed clip 3.
  const clips = ['1', '3'].map((projectId) => ({ projectId, becomes: 'changed' as const }))
  const request = '2 clips\nWithout “passport”\nWithout “picture”\nWithout “second”'
  const { brief } = await foretold({ request, outputs: 2, clips }, { shown })
  expect(brief.clips!.map(({ becomes }) => becomes)).toEqual(['replaced', 'changed'])
  expect(brief.results!.map(({ projectId }) => projectId)).toEqual(['3', undefined])
})

test('a finished clip is called by its plan as its owner has called it', async () => {
  const shown = { clips: [{ projectId: 'dog', parts: [partOf(1)], title: 'Tomi', request: '' }] }
  const clips = [{ projectId: 'dog', becomes: 'changed' as const }]
  // Three titles compete: that of the project, that of the shown clip and that of the story. "Rex"
  // counts where the project is marked as named by its owner, and is passed over without that
  // mark.
  const titleOf = async (dog: Partial<StoredProject>) => {
    const projects = [{ projectId: 'dog', title: 'Rex', ...dog }] as StoredProject[]
    const { brief } = await foretold({ request: '1 clip', clips }, { shown, projects })
    return brief.results![0]!.title
  }
  expect(await titleOf({ isNamed: true })).toBe('Rex')
  expect(await titleOf({})).not.toBe('Rex')
})

// Money at 9 with no rival is planned. At 6 against 5.8 nothing is planned, and the first
// sentences of both stories are offered instead. The oven is said in the film, so it needs no
// likeness, and cats are neither said nor likely, so there is nothing to offer.
test.each<[string, Likely, number | undefined, string[] | undefined]>([
  ['a clip about money', { money: [[2, 9]] }, 1, undefined],
  // Nobody can tell which it is.
  [
    'a clip about money',
    {
      money: [
        [2, 6],
        [0, 5.8],
      ],
    },
    0,
    ['“The bank closed on a Monday”', '“I bake at night”', 'None of these'],
  ],
  ['a clip about the oven', {}, 1, undefined],
  ['a clip about cats', {}, 0, undefined],
])('"%s", %j: %i clips are planned', async (request, likely, outputs, options) => {
  const plan = await foretold({ request }, { likely })
  expect([plan.outputs, plan.options]).toEqual([outputs, options])
})

// This order has no list of films, unlike that of the helper above. Both calls find money with the
// same likeness of 9 and differ in isForeseen alone: without it the run ends with nothing, with it
// the clip is made.
test('a run whose plan could not tell what it would show sells no guess', async () => {
  const foresee = createForesight({
    projects: { allOf: () => [] },
    hearingsOf: () => [],
    deliveredIn: () => [],
    changedClipsOf: () => undefined,
    meanings: meaningsOf({ money: [[2, 9]] }),
  })
  const brief = { ...PLAIN, request: 'a clip about money' } as Brief
  const isSold = async (isForeseen?: boolean) => {
    const order = { userId: 'sam', conversationId: 'c', brief: { ...brief, isForeseen } }
    return (await foresee(order, [TALK])).nothing === undefined
  }
  expect([await isSold(), await isSold(true)]).toEqual([false, true])
})

// Four outputs are a ceiling here, as the count is open. Of the funny stories those with 6 and 5
// count and the one with 1 doesn't, which makes two. Without a topic, each of the four stories
// gives a clip.
test.each<[string, Likely, number]>([
  ['the passport', {}, 1],
  ['the passport and the oven', {}, 2],
  [
    'funny clips',
    {
      'funny stories': [
        [1, 6],
        [3, 5],
        [0, 1],
      ],
    },
    2,
  ],
  ['clips, please', {}, 4],
])(
  'where nobody says how many, "%s" are as many as there surely are',
  async (request, likely, outputs) => {
    const plan = await foretold({ request, outputs: 4, isCountOpen: true }, { likely })
    expect([plan.outputs, plan.moments.length]).toEqual([outputs, outputs])
  },
)

// One moment tells both topics, so each has the clip it asks for and neither is short. Then
// joinedIn writes them as one line, "1 × the passport and the picture", and the outputs fall from
// 2 to the one moment there is.
test('two things that the same story tells are one clip, and it is told why', async () => {
  const request = '2 clips, one about the passport, one about the picture'
  const plan = await foretold({ request, outputs: 2 })
  expect([plan.outputs, plan.about]).toEqual([1, ['the passport and the picture']])
  expect(plan.remarks).toEqual([
    expect.stringMatching(/^One clip tells of the passport and the pic/),
  ])
})

/**
 * Three speakers say who they are, and the third gives no name but "the husband". The last one
 * introduces nobody and must not get a clip.
 */
const SPEECHES = heardOf([
  "Hello, I'm Graham, and I have four minutes. Nell ran away when she was six. She took the cat.",
  "My turn, I'm Dafydd, we had a band. It had three songs. One of them was faster.",
  "Good evening, I'm the husband, since about three o'clock. My speech is in the taxi. So I say what I remember.",
  'Thank you all for coming tonight. The soup is nearly ready. Please sit down.',
])
// Tobias is said nowhere. Since Graham and Dafydd are found by name, the third clip goes to the
// remaining speaker, under the words used in the film.
test.each([
  ['One clip per speaker', ['Graham', 'Dafydd', 'the husband']],
  // Whoever doesn't say their own name is the one who is left.
  ['One clip each: Graham, Dafydd, Tobias', ['Graham', 'Dafydd', 'the husband']],
])('"%s" tells of %j', async (request, about) => {
  const plan = await foretold({ request, outputs: 3, isCountOpen: true }, {}, SPEECHES)
  expect([plan.outputs, plan.about, plan.shownAt]).toEqual([3, about, [0, 1, 2]])
})

test('what is wanted separately has a clip each, though one story tells of both', async () => {
  // The empty stories keep their slots: the long one in the middle may run on past its 12 seconds
  // without its words getting mixed up with those of the next.
  const ferry = heardOf([
    'I was the captain of the ferry for thirty years, and I never missed a day of it in all that time.',
    '',
    'The storm came over the ramp. The storm took the window. We held on to the storm lamp and prayed for light. ' +
      'Then we had soup from the flask. The soup was lentil. My wife makes her soup with vinegar, and never too early.',
    '',
    '',
    'I retired two winters ago. The wind still wakes me up, and I lie there and count the boats until it is light.',
  ])
  const request = '2 clips, one about the storm and one about the soup'
  const plan = await foretold({ request, outputs: 2 }, {}, ferry)
  expect([plan.outputs, plan.about, plan.remarks]).toEqual([2, ['the storm', 'the soup'], []])
  const [storm, soup] = plan.moments
  // But for the air around their words
  expect(storm!.endMs).toBeLessThan(soup!.startMs + 500)
})

// One clip is ordered in the first two cases. Passport and roof are told in different stories, so
// that becomes two; school and drawing are both in story 3, so that stays one. In the last case
// the single passport clip doesn't bring the three down.
test.each<[string, number, string[]]>([
  // No story tells of both.
  ['something on passport roof', 2, ['passport', 'roof']],
  // One does.
  ['something on school drawing', 1, ['school drawing']],
  // The others may be about anything.
  ['3 clips, please. The passport story would be wonderful', 3, ['the passport story']],
])('the film tells how many clips "%s" are', async (request, outputs, about) => {
  const plan = await foretold({ request, outputs: request.startsWith('3') ? 3 : 1 })
  expect([plan.outputs, plan.moments.length, plan.about]).toEqual([outputs, outputs, about])
})

// Nine clips don't fit into 48 seconds. The exact number is left open on purpose, as it depends on
// how the stories are divided, but the remark has to name it.
test('a film that is too short for so many clips gives those that it holds', async () => {
  const plan = await foretold({ request: '9 clips', outputs: 9 })
  expect(plan.outputs).toBeLessThan(9)
  expect(plan.remarks).toEqual([expect.stringMatching(/^That's \d of 9: /)])
})

// The words are replaced along with the hearing. A further clip about a topic is then not looked
// for at all, and fittedPlan doesn't try to open the request to anything either, so the count is
// 0.
test('another clip of a film in which nobody speaks is about nothing', async () => {
  const silent: HeardVideo = { ...TALK, hearing: { kind: 'silent' } }
  const request = 'another clip, about the harbour'
  expect((await foretold({ request }, { taken: [partOf(0)] }, silent)).outputs).toBe(0)
})

test('what a plan can not do to a clip, or to questions, is told before it is paid', async () => {
  const parts = [partOf(0)]
  const clips = [{ parts, request: '1 clip about money' }]
  // The finished clip holds story 0, which is 11 seconds long. It can't grow to 30, so it is still
  // made and the remark tells of the length.
  const changed = await foretold(
    { request: '1 clip about money\nabout 30 seconds' },
    { shown: { clips } },
  )
  expect([changed.outputs, changed.remarks]).toEqual([
    1,
    [expect.stringContaining('stays shorter')],
  ])
  // The questions can't be cut from this film, so ruledOut ends that wish with a remark and plans
  // again. That the places are empty shows that the line has taken effect.
  const answers = await foretold({ request: '1 clip, only her answers' })
  expect([answers.remarks, answers.places]).toEqual([
    [expect.stringContaining('questions stay in')],
    [],
  ])
})

test('a story that only a clip has shown which is no longer there is made again for who names it', async () => {
  const taken = [0, 1, 2, 3].map((at) => ({ ...partOf(at), projectId: `clip-${at}` }))
  const clips = [0, 2, 3].map((at) => ({ projectId: `clip-${at}`, becomes: 'kept' as const }))
  // Clip 1 is taken but no longer among the clips of the plan. For a named topic takenFor drops
  // such a one, so the passport is free again, while the oven is still held by clip 0. When the
  // topic isn't named, everything taken counts, also what is gone. The last case has a place of 9
  // seconds that isn't named, which ruledOut ends.
  const planFor = async (topic: string, isNamed: boolean, lines: PlanLine[] = []) => {
    const request = withPlanLines(`2 clips\nWith “${topic}”\nMoments “others”`, lines)
    const named = { topic: isNamed, place: false }
    return (await foretold({ request, clips }, { taken, named })).outputs
  }
  expect(await planFor('the passport', true)).toBe(1)
  expect(await planFor('the oven', true)).toBe(0)
  expect(await planFor('the passport', false)).toBe(0)
  // The place of a clip that was made before says nothing of the next one.
  expect(await planFor('the passport', true, [['From', '0:00 to 0:09']])).toBe(1)
})

test.each<[string, number, number[]]>([
  ['0:12 to 0:35', 1, [12, 35]],
  // One of just that is there.
  ['0:24 to 0:35', 0, []],
])(
  'a further clip from %s shows all of it, whatever of it others show',
  async (place, outputs, range) => {
    const taken = [2].map((at) => ({ ...partOf(at), projectId: `clip-${at}` }))
    const request = withPlanLines('1 clip', [
      ['Lasting', 'about 9 seconds'],
      ['From', place],
      ['Moments', 'others'],
    ])
    // The place stays named by default, and the length is explicitly not. That makes ruledOut turn
    // "about 9 seconds" into "as told", so the clip from 0:12 lasts its full 23 seconds. Story 2
    // is taken, which rules out the second range, as it is exactly that story.
    const named = { topic: false, length: false }
    const plan = await foretold({ request }, { taken, named })
    const shown = plan.moments.flatMap(({ startMs, endMs }) => [startMs / 1_000, endMs / 1_000])
    expect([plan.outputs, shown.map(Math.round)]).toEqual([outputs, range])
  },
)

test('a story of which a summary has a part is made whole for who names it', async () => {
  // The summary has the first 3 of the 11 seconds. For a named topic takenFor leaves out parts of
  // summaries, so the clip must have the same times as if nothing was taken.
  const half = { ...partOf(1), endMs: partOf(1).startMs + 3_000, isOfSummary: true as const }
  const request = '1 clip about the passport\nMoments “others”'
  const shownBeside = async (taken: Taken[]) =>
    (await foretold({ request }, { taken })).moments.map(({ startMs, endMs }) => [startMs, endMs])
  expect(await shownBeside([half])).toEqual(await shownBeside([]))
})

// "Tomorrow" is said nowhere in the film. "School" is, but in the story of the roof and not in
// that of the dog, so it is left out as well.
test.each([
  ['the roof', 'the roof with the drawing for tomorrow', 'the roof with the drawing'],
  ['the dog', 'the dog for my school', 'the dog'],
])('%s, of “%s”, is planned as “%s”', async (topic, description, told) => {
  const request = `1 clip about ${topic}`
  const plan = await foretold({ request }, { named: { descriptions: [description] } })
  expect(plan.about).toEqual([told])
})

test('a clip that may show anything shows nothing that others are put together of, unless it is named', async () => {
  const told = await foretold({ request: '2 clips', outputs: 2 })
  const joins = told.brief.results!.map(({ title, parts }) => ({ title, parts }))
  // The joined clip is listed first, so the last place is that of the new one. Joining uses up two
  // of the four stories, and the new clip has to take one of the others unless its request names a
  // topic.
  const shownBeside = async (request: string) => {
    const clips = [{ becomes: 'joined' as const, joins }, { becomes: 'new' as const }]
    return (await foretold({ request, clips, outputs: 2 })).shownAt.at(-1)!
  }
  expect(told.shownAt).not.toContain(await shownBeside('1 clip'))
  // In the order of the stories, so that the place of a story picks a topic that it tells.
  const named = ['the oven', 'the passport', 'the bank', 'the roof'][told.shownAt[0]!]
  expect(await shownBeside(`1 clip about ${named}`)).toBe(told.shownAt[0])
})

test.each([undefined, 'teaser' as const])(
  'the parts of a clip are called as they were (%s)',
  async (compilation) => {
    // Each join has one part, so saidTogether takes its title as the name of that piece instead of
    // looking for one in the speech.
    const joins = ['Rex', 'Money'].map((title, at) => ({ title, parts: [partOf(at + 1)] }))
    const clips = [{ becomes: 'joined' as const, joins, compilation, isAsLong: true }]
    const { brief } = await foretold({ request: '1 clip', clips })
    expect(brief.results![0]!.story!.names).toEqual(['Rex', 'Money'])
  },
)

test('each story of its film may be put behind a clip, also one whose clip is gone, and finished ones as they are', async () => {
  // Starts 4 seconds late, at 16,000, so the beginning of the story is left out. That is why one
  // of its sentences has to be marked as not said.
  const dog = { ...partOf(1), startMs: partOf(1).startMs + 4_000, projectId: 'dog' }
  const gone = { ...partOf(0), projectId: 'gone' }
  const known = {
    taken: [gone, dog],
    projects: [{ projectId: 'dog', title: 'Rex', width: 9, height: 16 }] as StoredProject[],
  }
  const clips = [{ projectId: 'dog', becomes: 'kept' as const }]
  const { brief } = await foretold({ request: '1 clip about the roof', clips }, known)
  const storiesIn = (told: ForeseenResult[] = []) =>
    told.map(({ parts: [part] }) => Math.floor((part!.startMs + 500) / STORY_MS)).toSorted()
  const [finished, ...stories] = brief.further!
  // The roof is asked for, the bank is told by no clip yet, and the oven was told by one that is
  // gone. The last is offered among the further ones, behind the finished clip.
  expect([brief.results, brief.others, stories].map(storiesIn)).toEqual([[3], [2], [0]])
  const { mediaId, startMs, endMs } = dog
  expect(finished).toMatchObject({ title: 'Rex', parts: [{ mediaId, startMs, endMs }] })
  expect(finished!.story!.sentences.map(({ isSaid }) => isSaid)).toContain(false)
})

test('every plan of clips offers what else its film tells, whole and as it would be made', async () => {
  const { brief } = await foretold({ request: '1 clip about the passport' }, { taken: [partOf(0)] })
  const startsOf = ({ others }: Brief) =>
    others?.map(({ parts }) => Math.floor((parts[0]!.startMs + 500) / STORY_MS)).toSorted()
  expect(startsOf(brief)).toEqual([2, 3])
  expect(brief.others?.[0]?.subjects).toEqual(expect.arrayContaining([expect.any(String)]))
  // Also beside finished clips that it only changes, and beside what it puts together
  const dog = { ...partOf(1), projectId: 'dog' }
  const shown = { clips: [{ projectId: 'dog', parts: [dog], request: '' }] }
  const changed: Partial<Brief> = {
    request: '1 clip',
    clips: [{ projectId: 'dog', becomes: 'changed' }],
  }
  // Stories 1 and 2 go into the joined clip, so 0 and 3 are left to offer. A summary offers no
  // others.
  const joins = [1, 2].map((at) => ({ title: '', parts: [partOf(at)] }))
  const joined: Partial<Brief> = { request: '1 clip', clips: [{ becomes: 'joined', joins }] }
  const others = [
    await foretold(changed, { taken: [dog], shown }),
    await foretold(joined),
    await foretold({ request: 'a summary' }),
  ]
  expect(others.map((plan) => startsOf(plan.brief))).toEqual([[0, 2, 3], [0, 3], []])
})

test('a plan offers what all films tell, first what was asked for, and whatever is chosen of it is made', async () => {
  // The second film tells stories 2 and 3 again, at its own places 0 and 1. It isn't among the
  // videos that foresee gets, but is looked up by its mediaId.
  const trip = heardOf(STORIES.slice(2))
  const films = [{ ...trip, source: { ...trip.source, mediaId: 'trip' } }]
  const likely: Likely = {
    'funny stories': [
      [3, 9],
      [1, 8],
      [0, 3],
    ],
  }
  const { brief } = await foretold({ request: '1 clip of funny ones' }, { likely, films })
  const [result] = brief.results!
  const told = [result!, ...brief.others!].map(({ parts: [part] }) => {
    return `${part!.mediaId} ${Math.floor((part!.startMs + 500) / STORY_MS)}`
  })
  // Likeness sorts the first three: 9, 8 and 3. The bank has none and follows them, and the other
  // film comes last, though it tells the roof as well.
  expect(told).toEqual(['talk 3', 'talk 1', 'talk 0', 'talk 2', 'trip 0', 'trip 1'])
  // Choosing a story of "trip" has to add that film to the media, as resultsForeseenIn gives
  // nothing for results whose films aren't in the plan.
  const chosen = briefIn({ ...brief, results: brief.others!.slice(-1), others: [result] })
  expect([chosen.media, resultsForeseenIn(chosen)]).toEqual([
    ['talk', 'trip'],
    [expect.objectContaining({ parts: [expect.objectContaining({ mediaId: 'trip' })] })],
  ])
})

test('of a summary, each sentence and every further story may be chosen', async () => {
  const { brief } = await foretold({ request: 'a summary of 10 seconds' })
  const [summary] = brief.results!
  const said = summary!.story!.sentences
  expect(said.map(({ isSaid }) => isSaid)).toEqual(expect.arrayContaining([true, false]))
  const startsOf = (told: { startMs: number }[]): number[] =>
    told.map(({ startMs }) => Math.floor((startMs + 500) / STORY_MS))
  // A summary has parts of stories, so each of them may still be put behind it whole, also one
  // that it quotes from.
  expect(startsOf(brief.further!.map(({ parts }) => parts[0]!))).toEqual([0, 1, 2, 3])
  expect(brief.others).toEqual([])
})

test('a plan tells what each clip was asked for in words that people know', async () => {
  const request = `3 clips, one about the passport, two of ${filmWordOf('talk')}`
  const { brief } = await foretold({ request, outputs: 3 })
  // The word for the whole film is a topic to the code but means nothing to a reader. It is taken
  // out of the wishes, and what is left empty is dropped, so two of the three clips have none.
  const wishes = brief.results!.map((result) => result.wishes).toSorted()
  expect(wishes).toEqual([[], [], ['the passport']])
})

test('who wants one more about what only a clip tells that is there hears that', async () => {
  const request = withPlanLines('1 clip', [
    ['Clips about', '1 × the passport'],
    ['Moments', 'others'],
  ])
  // The brief lists no clips, so takenFor keeps what is taken, although the topic is named. Story
  // 1 is then gone for the passport, while a taken story 0 is in nobody's way.
  const told = async (taken: Taken[]) => (await foretold({ request }, { taken })).nothing?.text
  expect(await told([{ ...partOf(1), projectId: 'dog' }])).toMatch(/has “the passport” already/)
  expect(await told([{ ...partOf(0), projectId: 'oven' }])).toBeUndefined()
})

test('a finished clip of another film joins a change with what it shows itself', async () => {
  // Reversed, so slot 0 tells of the roof here and of the oven in the talk. Mixing up the films
  // would show in the first sentence.
  const trip = heardOf(STORIES.toReversed())
  const TRIP: HeardVideo = { ...trip, source: { ...trip.source, mediaId: 'trip' } }
  const shown: Taken[] = [
    { ...partOf(1), projectId: 'dog' },
    { ...partOf(0), mediaId: 'trip', projectId: 'roof' },
  ]
  const foresee = createForesight({
    deliveredIn: () => shown,
    changedClipsOf: (_user, _conversation, { clips = [] }) => ({
      clips: clips
        .filter(({ becomes }) => becomes === 'changed')
        .map((clip) => ({
          ...clip,
          request: '1 clip',
          parts: shown.filter(({ projectId }) => projectId === clip.projectId),
        })),
    }),
    meanings: meaningsOf({}),
    projects: {
      // 9 by 16 fits the format of the plan. Results are matched by their aspect as well as their
      // projectId, so another shape would not be found again.
      allOf: () =>
        ['dog', 'roof'].map((projectId) => ({ projectId, width: 9, height: 16 }) as StoredProject),
    },
    hearingsOf: (mediaIds) => (mediaIds.includes('trip') ? [TRIP] : []),
  })
  const shorter = { becomes: 'changed', lasting: 'about 5 seconds' } as const
  const clips = [
    { projectId: 'dog', ...shorter },
    { projectId: 'roof', becomes: 'kept' as const },
  ]
  const plan = { ...PLAIN, request: '1 clip', clips } as Brief
  const { brief } = await foresee({ userId: 'sam', conversationId: 'c', brief: plan }, [TALK])
  const [roof] = brief.joining!
  expect(roof).toMatchObject({ projectId: 'roof', parts: [{ mediaId: 'trip' }] })
  expect(roof!.story?.sentences[0]?.text).toMatch(/^Our roof/)
  // The kept clip is now changed, too, with its offered result put in as it came. Its film joins
  // the media, and both results are found in the order of the clips.
  const joined = briefIn({
    ...brief,
    outputs: 2,
    clips: [clips[0], { projectId: 'roof', ...shorter }],
    results: [...brief.results!, roof],
  })
  expect([brief.media, joined.media]).toEqual([['talk'], ['talk', 'trip']])
  expect(resultsForeseenIn(joined)?.map(({ projectId }) => projectId)).toEqual(['dog', 'roof'])
})

test('a plan that only takes clips out or brings them back offers all that another one does', async () => {
  const taken: Taken[] = [
    { ...partOf(0), projectId: 'oven' },
    { ...partOf(1), projectId: 'dog' },
  ]
  const clips = [
    { projectId: 'oven', becomes: 'replaced' as const },
    { projectId: 'dog', becomes: 'kept' as const },
  ]
  const projects = taken.map(({ projectId }) => ({ projectId, width: 9, height: 16 }))
  const shown = {
    clips: taken.map((part) => {
      return { projectId: part.projectId!, request: '1 clip', parts: [part], isAsLong: true }
    }),
  }
  const { brief, moments } = await foretold(
    { request: '2 clips', outputs: 0, clips },
    { taken, shown, projects: projects as StoredProject[] },
  )
  // Nothing is made, yet both clips can be worked on, also the one that is taken out. The two
  // stories that no clip tells are offered as others.
  expect([brief.outputs, brief.clips, moments]).toEqual([0, clips, []])
  expect(brief.joining!.map(({ projectId, story }) => [projectId, story !== undefined])).toEqual([
    ['oven', true],
    ['dog', true],
  ])
  expect(brief.others!.length).toBe(STORIES.length - 2)
})

/** Whoever tells these stops for a while in the middle of each. */
const HESITATING: HeardVideo = {
  ...TALK,
  hearing: {
    kind: 'heard',
    words: STORIES.flatMap((story, at) =>
      timedWordsOf(story, at * STORY_MS + 500).map(({ start, end, ...word }, place) => {
        // The eighth word and those after it come 1.2 seconds later, which leaves one long pause
        // within each story.
        const laterMs = place < 7 ? 0 : 1_200
        return { ...word, start: start + laterMs, end: end + laterMs }
      }),
    ),
  },
}

const timesOf = (parts: { startMs: number; endMs: number }[]) =>
  parts.map(({ startMs, endMs }) => [startMs, endMs])

test.each([
  ['whole stories', PLAN, 1],
  ['shorter ones', '2 clips of 6 seconds', 1],
  ['clips without pauses', '2 clips without pauses', 2],
])('the sentences of %s make just what their plan shows', async (_, request, parts) => {
  const { brief } = await foretold({ request, outputs: 2 }, {}, HESITATING)
  const told = [...brief.results!, ...brief.others!]
  expect(told.length).toBeGreaterThan(2)
  // The card builds a clip from its sentences and the plan from its parts. Both must give the same
  // times, or a click on a sentence would change more than that sentence.
  for (const { parts: shown, story } of told)
    expect(timesOf(partsTelling(story!))).toEqual(timesOf(shown))
  // The fewest parts that any of them has: cutting the pause splits even the simplest story in
  // two, and otherwise at least one stays whole.
  expect(Math.min(...told.map((each) => each.parts.length))).toBe(parts)
})

test.each<[string, PlannedClip['aspect'], number]>([
  ['another shape', '16:9', 2],
  ['the same shape', '9:16', 1],
])('a clip that is to come again in %s is made so often', async (_, aspect, count) => {
  // The plan itself is 9:16. Asking for that again would give the same clip twice, so the count,
  // the clips and the moments all go down to one.
  const clips: PlannedClip[] = [{ becomes: 'new' }, { becomes: 'new', aspect, isAgain: true }]
  const { brief, moments } = await foretold({ request: '2 clips', outputs: 2, clips })
  expect([brief.outputs, brief.clips!.length, moments.length]).toEqual([count, count, count])
  // Its shape tells which one it is.
  expect(new Set(brief.results!.map(({ title }) => title)).size).toBe(1)
})
