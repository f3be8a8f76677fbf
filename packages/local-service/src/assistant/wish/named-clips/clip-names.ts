import type { Aspect } from '@kavrix/service-records'

import { doMeet } from '../../../choosing/index.ts'
import { likenessTo } from '../../../meaning/liked.ts'
import { isJoined, type ShownPart } from '../../../runs/record/taken.ts'
import type { Facts, Results } from '../facts.ts'

/** Clips in their order, by all that people call them by */
export type NamedClips = {
  titles: string[]
  /** What each was asked for */
  topics?: string[]
  shapes?: Aspect[]
  lengthsMs?: number[]
  scores?: number[]
  /** The films that each shows, by their words */
  films?: string[][]
  /** The film whose name holds all these stems, by its word, where there are several and no other one is called so */
  filmCalled?: (stems: string[]) => string | undefined
  said?: () => string[]
  /** How much each has to do with a name, also if nobody says it; nothing where that isn't known */
  meant?: (name: string) => number[]
  /** How much each is as somebody says, "touching"; nothing where that names no kind, or where theirs aren't known */
  likenessTo?: (mood: string) => number[] | undefined
  /** The places of those that were put together of others */
  together?: number[]
  /** The places of those whose stories one of these shows, too */
  within?: number[]
  /** The places of those that came last, where others were there before. */
  newest?: number[]
  /** The places of those that "the new ones" are, also where they took the place of others */
  added?: number[]
  /** Of those that are called alike, the last one is meant. */
  areVersions?: boolean
  /** The places of those that the last message was about; none where nobody could tell which it meant */
  spokenOf?: number[]
  /** The places of those that an open plan changes or adds */
  touched?: number[]
}

/** What people call a clip that was put together of others */
export const NAMES_TOGETHER =
  'joined merged combined stitched together compilation supercut combi mix montage mashup'

/**
 * Finished clips with all that is known of them. One that was put together is called by that, and by what no other
 * one shows.
 */
export function withNames(results: Results, facts: Facts): Results & NamedClips {
  const { projectIds, titles } = results
  const shown = projectIds.map((id) => facts.shownIn(id))
  const together = shown.flatMap((parts, at) => (isJoined(parts) ? at : []))
  const single = shown.flatMap((parts, at) => (together.includes(at) ? [] : parts))
  const joined = together.flatMap((at) => shown[at]!)
  const isIn = (parts: ShownPart[], part: ShownPart): boolean =>
    parts.some((each) => doMeet(each, part))
  const isShown = (part: ShownPart): boolean => isIn(single, part)
  const ownOf = (at: number): ShownPart[] => shown[at]!.filter((part) => !isShown(part))
  const saidAt = (id: string, at: number): string =>
    together.includes(at) ? ownOf(at).map(facts.saidWithin).join(' ') : facts.saidIn(id)
  return {
    ...results,
    titles: titles.map((title, at) => {
      if (!together.includes(at)) return title
      const isOwn = titles.every((each, other) => other === at || !title.startsWith(each))
      return isOwn ? `${title} ${NAMES_TOGETHER}` : NAMES_TOGETHER
    }),
    together,
    within: shown.flatMap((parts, at) =>
      !together.includes(at) && parts.some((part) => isIn(joined, part)) ? at : [],
    ),
    films: projectIds.map(facts.filmsIn),
    filmCalled: facts.filmCalled,
    said: () => projectIds.map(saidAt),
    likenessTo: (mood) => {
      const liked = shown.flatMap((parts) =>
        parts.length > 0 ? (likenessTo(mood, facts.kindsOf(parts)) ?? []) : [],
      )
      return liked.length === titles.length ? liked : undefined
    },
    meant: (name) =>
      facts
        .meantIn(name, projectIds)
        .map((likeness, at) => (together.includes(at) && ownOf(at).length === 0 ? 0 : likeness)),
  }
}
