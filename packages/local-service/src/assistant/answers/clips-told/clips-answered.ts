import { type Aspect, madeAfter } from '@kavrix/service-records'

import { type Brief, clipsThat, looksOf } from '../../../runs/brief.ts'
import { filled, REPLIES } from '../../replies.ts'
import type { Facts, Results } from '../../wish/facts.ts'
import type { NamedClips } from '../../wish/named-clips/clip-names.ts'
import { contentsTold } from '../films-told/contents-told.ts'
import { clipsAskedIn } from './clips-asked.ts'
import { clipNames } from './clips-told.ts'
import { lengthsTold, plannedLengthsTold } from './lengths-told.ts'

const { clips: texts } = REPLIES
const LIST = new Intl.ListFormat('en')
const MOST_NAMES = 3
/** TikTok, Instagram and YouTube Shorts take no longer ones. */
const LONGEST_POST_MS = 180_000

/** What the answers name of clips */
export type ClipValues = Record<string, unknown> & {
  /** The question names some of those that are there. */
  isOfThere: boolean
}

type There = {
  results: Results
  clips: NamedClips
  /** The plan that is open beside them, or without any */
  plan?: Brief
}

const titlesTold = (titles: string[]): string => LIST.format(titles.map((title) => `“${title}”`))

/** "They are vertical (9:16)", or which of them are, where they differ */
function shapesTold({ titles, shapes }: Pick<Results, 'titles' | 'shapes'>): string {
  const alike = [...Map.groupBy(titles.keys(), (at) => shapes[at]!)]
  const nameOf = (aspect: Aspect): string => `${REPLIES.shapes[aspect]} (${aspect})`
  return alike
    .map(([aspect, places]) => {
      const isAll = alike.length === 1
      const shape = nameOf(aspect)
      if (isAll) return filled(texts.shapes[places.length === 1 ? 'one' : 'all'], { shape })
      const names = titlesTold(places.map((at) => titles[at]!))
      return filled(texts.shapes[places.length === 1 ? 'named' : 'some'], { names, shape })
    })
    .join(' ')
}

function plannedShapesTold(plan: Brief): string {
  const shapes = [...new Set(looksOf(plan).map(({ aspect }) => aspect))]
  const shape = LIST.format(shapes.map((aspect) => `${REPLIES.shapes[aspect]} (${aspect})`))
  return filled(texts.shapes[plan.outputs === 1 ? 'planned' : 'allPlanned'], { shape })
}

/** What a plan does with the clips that are there, or with those of them that somebody asks about */
function endsTold(plan: Brief, { titles, projectIds }: Results, asked: number[]): string {
  const gone = clipsThat(plan, 'replaced')
  const remade = (plan.clips ?? []).flatMap(({ projectId = '', becomes, isBeside }) =>
    becomes === 'changed' && !isBeside ? projectId : [],
  )
  const endOf = (id: string): 'goes' | 'remade' | 'stays' =>
    gone.includes(id) ? 'goes' : remade.includes(id) ? 'remade' : 'stays'
  const ends = Map.groupBy(asked, (at) => endOf(projectIds[at]!))
  if (ends.get('stays')?.length === titles.length) return texts.ends.all
  const told = [...ends].map(([end, places]) => {
    const isMany = places.length > MOST_NAMES
    const names = isMany
      ? filled(texts.ends.count, { count: places.length })
      : titlesTold(places.map((at) => titles[at]!))
    return filled(texts.ends[end][places.length === 1 ? 'one' : 'many'], { names })
  })
  return [...told, ...(ends.has('goes') || ends.has('remade') ? [texts.ends.back] : [])].join(' ')
}

/**
 * What answers to a question about clips are made of: of those that are there, it tells of no others than
 * the question names, and of a plan what that does.
 */
export function clipValuesFor(
  question: string,
  { results, clips, plan }: There,
  facts: Facts,
): ClipValues {
  const all = [...results.titles.keys()]
  // What came last before a plan is not what "it" is beside that.
  const known = plan ? { ...clips, newest: [], added: [], spokenOf: [] } : clips
  const named = all.length > 0 ? clipsAskedIn(question, known) : undefined
  const places = named ?? all
  const of = <Value>(values: Value[]): Value[] => places.map((at) => values[at]!)
  const titles = of(results.titles)
  const ids = of(results.projectIds)
  const counts = { count: places.length, all: all.length, titles: clipNames(results, ids) }
  const lengthsMs = of(results.lengthsMs ?? [])
  const isNone = named?.length === 0
  const none = filled(texts.none, counts)
  const total =
    plan &&
    madeAfter(
      plan.clips,
      looksOf(plan).map((_, at) => `${at}`),
    ).length
  return {
    isOfThere: named !== undefined,
    counted: () => (isNone ? none : filled(texts[named ? 'some' : 'count'], counts)),
    titles: () => (isNone ? none : filled(texts[named ? 'those' : 'there'], counts)),
    total: total && total > plan.outputs ? filled(texts.total, { total }) : '',
    shaped: () =>
      plan && !named
        ? plannedShapesTold(plan)
        : isNone
          ? none
          : shapesTold({ titles, shapes: of(results.shapes) }),
    ends: () => {
      if (plan) return endsTold(plan, results, places)
      if (isNone) return none
      return filled(named ? texts.still[places.length === 1 ? 'one' : 'many'] : texts.there, counts)
    },
    ofLengths: () => {
      if (isNone) return none
      // "How long will they be?"
      const planned = plan && !named ? plannedLengthsTold(plan) : undefined
      return [lengthsTold(titles, lengthsMs, all.length), planned].filter(Boolean).join(' ')
    },
    fit: () => texts.fit[Math.max(0, ...lengthsMs) > LONGEST_POST_MS ? 'tooLong' : 'all'],
    contents: () => (isNone ? none : contentsTold(results, places, facts)),
  }
}
