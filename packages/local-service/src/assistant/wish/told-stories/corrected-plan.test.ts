import { expect, test } from 'vitest'

import { askedOf, readingOf } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import { correctedPlan } from './corrected-plan.ts'

const SAID: Record<string, string> = {
  sourdough: 'The sourdough is older than my daughter, I feed it before I feed myself.',
  taxi: 'A taxi driver called Samir comes to the back door for his rolls.',
  espresso: 'The espresso after lunch: half of that coffee is still in you at nine.',
  naps: 'I love naps, my grandfather dozed under his tree every day.',
  lady: 'I had a lady of seventy-eight on tablets for over twenty years, and today she sings again.',
  pepe: 'My cousin Pepe wore a diving mask, and then the priest rang the bell.',
}
const NAMES = Object.keys(SAID)
const storyOf = (name: string, topic?: string): ToldStory => {
  const startMs = NAMES.indexOf(name) * 60_000
  const title = SAID[name]!.split(/[,:]/)[0]!
  const topics = topic ? [topic] : []
  return { mediaId: 'film', startMs, endMs: startMs + 30_000, title, score: 50, topics }
}
const FACTS = {
  videoMs: 600_000,
  filmsIn: () => [],
  meantIn: () => [],
  toldOf: () => [],
  showing: () => [],
  saidIn: () => '',
  saidWithin: ({ startMs }: ToldStory) => SAID[NAMES[startMs / 60_000]!],
  resultsOf: () => ({ projectIds: [], titles: [], shapes: [] }),
} as unknown as Facts

type Shown = [name: string, topic?: string][]

const planOf = (request: string, shown: Shown, before: string[] = []): Wish => {
  const shows = shown.map(([name, topic]) => storyOf(name, topic))
  const told = [...before.map((name) => storyOf(name)), ...shows]
  return { request, goal: 'CLIPS', count: shows.length, links: [], shows, told }
}

const GOOSE = 'the goose and the priest with the diving mask'

test.each<[string, Wish, string, string[], string[], number]>([
  [
    'one that is disliked gives way, and the other stays',
    planOf('2 clips', [['sourdough'], ['taxi']]),
    "the taxi isn't funny though. isn't there something with a ring in a cake",
    ['sourdough'],
    ['a ring in a cake'],
    2,
  ],
  [
    'what an earlier plan had comes beside what there is',
    planOf('1 clip about the taxi', [['taxi', 'the taxi']], ['sourdough']),
    'yes thats the one, and the sourdough one you had before as well',
    ['taxi', 'sourdough'],
    ['the taxi', 'the sourdough'],
    2,
  ],
  [
    'one clip about two things becomes two',
    planOf(`1 clip about ${GOOSE}`, [['pepe', GOOSE]]),
    "no that's two, one with the goose and one with pepe",
    ['pepe'],
    ['the goose', 'pepe'],
    2,
  ],
  [
    'what was meant takes the place of what was shown',
    planOf('2 clips', [['espresso'], ['lady']]),
    'I think you have taken the coffee for the first one. I meant where she talks about her children.',
    ['lady'],
    ['her children'],
    2,
  ],
  [
    'a plan that has all that is listed stays, whatever was refused before',
    planOf('2 clips', [['naps'], ['lady']], ['espresso']),
    'I only wanted two, dear. The grandfather under the tree and the lady who sings. The coffee can go.',
    ['naps', 'lady'],
    [],
    2,
  ],
  [
    'only the numbers that are named stay',
    planOf('3 clips', [['espresso'], ['lady'], ['naps']]),
    'Only numbers 2 and 3, please, nothing else.',
    ['lady', 'naps'],
    [],
    2,
  ],
  [
    'a number that the plan does not have is no topic',
    planOf('1 clip', [['lady']]),
    'Only numbers 2 and 3, please, nothing else.',
    ['lady'],
    [],
    1,
  ],
])('%s', (_, plan, text, staying, about, count) => {
  const next = correctedPlan(plan, readingOf(text, presentOf(plan, FACTS).present), FACTS)!
  const isRefused = (story: ToldStory): boolean =>
    next.refused?.some(({ startMs }) => startMs === story.startMs) ?? false
  const left = next.shows!.filter((story) => !isRefused(story))
  expect(left.map(({ startMs }) => NAMES[startMs / 60_000])).toEqual(staying)
  const { wanted } = askedOf(next.request)
  expect([wanted.map(({ phrase }) => phrase), next.count]).toEqual([about, count])
})

test.each(['make them square', 'one more, please', '20 seconds each', 'no politics, please'])(
  '“%s” corrects none of the stories',
  (text) => {
    const plan = planOf('2 clips', [['sourdough'], ['taxi']])
    const said = readingOf(text, presentOf(plan, FACTS).present)
    expect(correctedPlan(plan, said, FACTS)).toBeUndefined()
  },
)
