import { calledBy, type ForeseenResult, uncounted, versionsApart } from '@kavrix/service-records'

import type { ProjectShelf } from '../../projects/project-shelf.ts'
import type { GivenName } from '../../requests/index.ts'
import { filled, REPLIES } from '../replies.ts'
import { IT, ofName, THEM } from '../wish/clip-titles/places-titled.ts'
import type { GivenTitle, Titled } from '../wish/clip-titles/titled.ts'
import type { Results } from '../wish/facts.ts'
import type { NamedClips } from '../wish/named-clips/clip-names.ts'
import { NEW } from '../wish/named-clips/clips-grouped.ts'
import { namesPlace, placesNamed } from '../wish/named-clips/named-clips.ts'
import type { Offer } from '../wish/offer.ts'
import type { Draft } from './reply.ts'

const { titles: TEXTS, buttons, which } = REPLIES

/** “The sea” is called “Waves” now, with a button that undoes it */
function changeTold(
  userId: string,
  { titles, isBack }: Titled,
  projects: Pick<ProjectShelf, 'allOf'>,
) {
  const own = projects.allOf(userId)
  const before = titles.flatMap(({ projectId }): GivenTitle[] => {
    const project = own.find((each) => each.projectId === projectId)
    return project ? [{ projectId, title: project.title }] : []
  })
  const formerOf = (id: string) => before.find(({ projectId }) => projectId === id)?.title
  const renamed = titles.filter(({ projectId, title }) => formerOf(projectId) !== title)
  const changed = (renamed.length > 0 ? renamed : titles).flatMap(({ projectId, title }) => {
    const former = formerOf(projectId)
    return former ? [filled(isBack ? TEXTS.back : TEXTS.given, { former, title })] : []
  })
  const told = changed.length > 0 && !isBack ? [...new Set(changed), TEXTS.headline] : changed
  return { before, told }
}

const ALL_NEW = /\bnew (?:ones|clips|videos)\b/i

const saidIn = ({ story }: ForeseenResult): string =>
  story?.sentences.map(({ text }) => text).join(' ') ?? ''

/** "The sloth, title “Missing”, and the yoga mat": the clip that is named right before its title */
function namedLastIn(text: string, clips: NamedClips): number[] {
  const names = text.split(/[,;:&]|\band\b/i).toReversed()
  const places = names.map((name) => (/\p{L}/u.test(name) ? placesNamed(name, clips) : []))
  return places.find(({ length }) => length === 1) ?? []
}

/**
 * The new clips of a plan that get a name, by their places among all that it makes; others have theirs already. Versions
 * of one clip are called alike.
 */
function placesOf(
  given: GivenName,
  results: ForeseenResult[],
  called: number[],
  isAmongOthers: boolean,
): number[] {
  const news = versionsApart(results.filter(({ projectId }) => !projectId))
  const places = news.map((versions) => versions.map((each) => results.indexOf(each)))
  const all = [...news.keys()]
  const kept = all.filter((at) => called.includes(places[at]![0]!))
  const titles = news.map(([first]) => uncounted(first!.title))
  const clips = { titles, said: () => news.map(([first]) => saidIn(first!)) }
  const named = (): number[] => {
    const isOnly = news.length === 1
    // "The title of the couple" is none of a new clip about a mouse.
    const isAny =
      !isAmongOthers || IT.test(given.clip) || THEM.test(given.clip) || namesPlace(given.clip)
    if (isOnly && (isAny || given.isNew || NEW.test(given.clip)))
      return kept.length === 0 ? all : []
    if (IT.test(given.clip)) return namedLastIn(given.near ?? '', clips)
    if (ALL_NEW.test(given.clip) || THEM.test(given.clip)) return all
    return placesNamed(given.clip.replace(NEW, ''), clips, kept)
  }
  return ofName(given, named()).flatMap((at) => places[at]!)
}

/** What a new clip may be called instead, the best first, where somebody only says what its title is to be like */
type TitlesFor = (clip: ForeseenResult, wanted: GivenName) => string[]

/** A plan whose new clips are called as somebody has said, and the names that it has no clip for */
function withNewCalled(
  card: Draft['card'],
  given: GivenName[],
  isAmongOthers: boolean,
  titlesFor: TitlesFor,
) {
  if (card?.type !== 'brief' || !card.brief.results) return { card, left: given }
  const told = card.brief.results
  const names = new Map<number, string>()
  const left = given.filter((each) => {
    const places = placesOf(each, told, [...names.keys()], isAmongOthers)
    const found = places.map((at) => each.name || titlesFor(told[at]!, each)[0])
    for (const [nth, name] of found.entries()) if (name) names.set(places[nth]!, name)
    return !found.every(Boolean) || places.length === 0
  })
  const results = told.map((each, at) => (names.has(at) ? calledBy(each, names.get(at)!) : each))
  return { card: { ...card, brief: { ...card.brief, results } }, left }
}

/** What else an answer says calls clips by their new titles. */
function inNewTitles(draft: Draft, before: GivenTitle[], titles: GivenTitle[]): Draft {
  const renamed = (text: string): string =>
    before.reduce(
      (all, { title }, at) => all.replaceAll(`“${title}”`, `“${titles[at]!.title}”`),
      text,
    )
  const { card, told } = draft
  if (card?.type !== 'brief') return { ...draft, told: told.map(renamed) }
  const results = card.brief.results?.map((each) => {
    const own = titles.find(({ projectId }) => projectId === each.projectId)
    return own ? { ...each, title: own.title } : each
  })
  const brief = { ...card.brief, results }
  return {
    ...draft,
    told: told.map(renamed),
    card: { ...card, brief, summary: renamed(card.summary) },
  }
}

/** Nobody can tell which clip is to be called so: each button says it of one. */
function whichCalled(
  title: string,
  { titles }: Results,
  plan: Draft['card'],
): Pick<Draft, 'question' | 'card' | 'ways'> {
  const options = titles.map((each, at): Offer => {
    const clip = filled(which.name, { number: at + 1 })
    const number = filled(which.number, { number: at + 1 })
    return { label: `“${each}”`, detail: number, reply: filled(TEXTS.reply, { clip, title }) }
  })
  const question = filled(TEXTS.which, { title })
  // A plan's card has its own place.
  return plan ? { question, ways: options } : { question, card: { type: 'choices', options } }
}

/** How to write a title; where nobody can tell which clip is to have it, any shows that. */
const askedFor = ([place = 0]: number[]): string => filled(TEXTS.ask, { number: place + 1 })

/** Buttons that give a clip one of the titles that were found for it */
function othersOffered({ others = [] }: Titled, { projectIds = [] }: Partial<Results>): Offer[] {
  return others.map(({ projectId, title }) => {
    const clip = filled(which.name, { number: projectIds.indexOf(projectId) + 1 })
    const reply = filled(TEXTS.reply, { clip, title })
    return { label: reply, reply }
  })
}

type Context = { userId: string; results?: Results; titlesFor?: TitlesFor }

/** What becomes of names for clips that aren't finished, or that nobody can tell */
function namesLeft(
  { ofUnknown, ofPlanned }: Titled,
  draft: Draft | undefined,
  { results, titlesFor = () => [] }: Pick<Context, 'results' | 'titlesFor'>,
): Draft {
  const isAmongOthers = (results?.titles.length ?? 0) > 0
  const { card, left } = withNewCalled(draft?.card, ofPlanned, isAmongOthers, titlesFor)
  const isForetold = card?.type === 'brief' && card.brief.results !== undefined
  const names = left.flatMap(({ name }) => name || [])
  const own = isForetold && names.length < left.length ? [REPLIES.planned.title] : []
  const later = isForetold ? [] : names.map((title) => filled(TEXTS.later, { title }))
  const unknown = [...ofUnknown, ...(isForetold ? names : [])]
  const isAsked = isAmongOthers && !draft?.question && !draft?.ways
  const asking = unknown[0] && isAsked ? whichCalled(unknown[0], results!, card) : undefined
  const untold = unknown.slice(asking ? 1 : 0).map((title) => filled(TEXTS.unknown, { title }))
  return { ...draft, card, ...asking, told: [...(draft?.told ?? []), ...later, ...untold, ...own] }
}

/** An answer to a message that calls clips something; titles change at once, and cost nothing. */
export function withTitlesTold(
  answer: Draft | undefined,
  titled: Titled,
  { userId, results, titlesFor }: Context,
  projects: Pick<ProjectShelf, 'allOf'>,
): Draft {
  const { asking } = titled
  const { before, told } = changeTold(userId, titled, projects)
  const titles = titled.titles.filter(({ projectId }) =>
    before.some((each) => each.projectId === projectId),
  )
  const draft = namesLeft(titled, answer && inNewTitles(answer, before, titles), {
    results,
    titlesFor,
  })
  const label = answer?.card ? TEXTS.undo : buttons.undo
  const undo = before.length > 0 && !titled.isBack ? [{ label, reply: label, titles: before }] : []
  const own = [...undo, ...othersOffered(titled, results ?? {})]
  const isFree = own.length > 0 && !draft.question && !draft.ways
  return {
    ...draft,
    told: [...told, ...draft.told, ...(asking ? [askedFor(asking)] : [])],
    ways: isFree ? own : draft.ways,
    titles,
  }
}
