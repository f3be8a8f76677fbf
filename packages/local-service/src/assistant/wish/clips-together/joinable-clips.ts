import type { Aspect } from '@kavrix/service-records'

import type { Part } from '../../../choosing/index.ts'
import { topicPhraseOf } from '../../../requests/index.ts'
import type { JoinedClip } from '../../../runs/brief.ts'
import { isJoined, rangeOf } from '../../../runs/record/taken.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { mostOf } from '../clips-wanted/shown/look-of-plan.ts'
import { thereIn } from '../clips-wanted/there/stories-known.ts'
import type { Facts } from '../facts.ts'
import { type NamedClips, NAMES_TOGETHER } from '../named-clips/clip-names.ts'
import type { Wish } from '../wish.ts'
import { doShowSame, plannedTogether, saidAround } from './put-together.ts'

/** Clips that may be put together, by all that people call them by */
export type Joinable = {
  joins: JoinedClip[]
  names: NamedClips
  shapes: Aspect[]
  /** The places of those that are meant where nobody names some, in their order */
  usual: number[]
  /** The places of those of which none was put together of others */
  singles: number[]
}

/** Whoever puts all together once more means those of which one was put together before. */
function singleIn(joins: JoinedClip[]): number[] {
  const all = [...joins.keys()]
  const single = all.filter((at) => !isJoined(joins[at]!.parts))
  return single.length > 1 ? single : all
}

const ARTICLE = /^(?:the|my|our|his|her|an?) /i

/** How much each story tells of what somebody names; what a word alone means, "baby", is known by its article */
export function toldOfName(name: string, stories: Part[], facts: Facts): number[] {
  const phrase = topicPhraseOf(name)
  const told = facts.toldOf(phrase, stories) ?? []
  const named = ARTICLE.test(phrase) ? [] : (facts.toldOf(`the ${phrase}`, stories) ?? [])
  return told.map((likeness, at) => Math.max(likeness, named[at] ?? 0))
}

/** What stories are called that no clip shows yet, also by the words that asked for each */
export function storiesCalled(joins: JoinedClip[], facts: Facts, asked?: string[]): NamedClips {
  const said = joins.map(({ parts }) => saidAround(parts, facts))
  const ranges = joins.flatMap(({ parts }) => (parts.length > 0 ? rangeOf(parts) : []))
  return {
    titles: joins.map(({ title }) => title),
    topics: asked,
    said: () => said,
    meant: (name) => (ranges.length === joins.length ? toldOfName(name, ranges, facts) : []),
  }
}

/** Finished clips, and behind them the stories that a plan puts together with these */
export function withStories(clips: NamedClips, stories: NamedClips): NamedClips {
  if (stories.titles.length === 0) return clips
  const { titles, topics, said = () => [], meant = () => [] } = clips
  const hasTopics = topics !== undefined || stories.topics !== undefined
  const topicsOf = (own: NamedClips): string[] => own.topics ?? own.titles.map(() => '')
  return {
    titles: [...titles, ...stories.titles],
    ...(hasTopics && { topics: [...topicsOf(clips), ...topicsOf(stories)] }),
    said: () => [...said(), ...stories.said!()],
    meant: (name) => [...meant(name), ...stories.meant!(name)],
  }
}

/** Whoever names a story means none of the clips that show it among many others. */
function singlesTelling(clips: NamedClips): NamedClips {
  const { titles, together = [], said = () => [], meant = () => [] } = clips
  return {
    ...clips,
    // "My best goat + 2 more" is called by one of these.
    titles: titles.map((title, at) =>
      together.includes(at) && / \+ \d+ more\b/.test(title) ? NAMES_TOGETHER : title,
    ),
    said: () => said().map((words, at) => (together.includes(at) ? '' : words)),
    meant: (name) => meant(name).map((likeness, at) => (together.includes(at) ? 0 : likeness)),
  }
}

/** The finished clips, or else those that an open plan is to make; one that puts some together speaks of these. */
export function joinableIn(wish: Wish, facts: Facts): Joinable {
  const there = thereIn(wish)
  const planned = plannedTogether(wish)[0]?.joins
  if (there) {
    const { projectIds, titles, shapes } = there.results!
    /** The place of the clip that a plan puts there, or that tells the same story: whoever names it means one thing. */
    const placeOf = (each: JoinedClip): number =>
      each.projectId
        ? projectIds.indexOf(each.projectId)
        : projectIds.findIndex((id) => {
            const shown = facts.shownIn(id)
            return !isJoined(shown) && doShowSame(shown, each.parts)
          })
    const clips = projectIds.map((projectId, at): JoinedClip => {
      // Somebody may have chosen what of it is put there.
      const chosen = planned?.find((each) => placeOf(each) === at)
      return { projectId, title: titles[at]!, parts: chosen?.parts ?? facts.shownIn(projectId) }
    })
    const stories = planned?.filter((each) => placeOf(each) < 0) ?? []
    const joins = [...clips, ...stories]
    const usual = planned?.map((each) => {
      const place = placeOf(each)
      return place < 0 ? joins.indexOf(each) : place
    })
    const singles = singleIn(clips)
    return {
      joins,
      names: withStories(singlesTelling(presentOf(there, facts)), storiesCalled(stories, facts)),
      shapes: [...shapes, ...stories.flatMap(() => mostOf(shapes) ?? [])],
      usual: usual ?? singles,
      singles,
    }
  }
  const { foreseen = [] } = wish
  // Beside one that is put together, there are others that may join it.
  const isShown = (parts: Part[]): boolean =>
    planned?.some((each) => doShowSame(each.parts, parts)) === true
  const news = foreseen.filter(({ parts }) => !planned || !(isJoined(parts) || isShown(parts)))
  const joins = [...(planned ?? []), ...news.map(({ title, parts }) => ({ title, parts }))]
  const usual = [...(planned ?? joins).keys()]
  return {
    joins,
    names: storiesCalled(joins, facts),
    shapes: foreseen.map(({ aspect }) => aspect),
    usual,
    singles: [...joins.keys()],
  }
}
