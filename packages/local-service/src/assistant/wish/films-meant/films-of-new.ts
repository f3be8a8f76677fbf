import { filmWordOf, filmWordsIn, withoutFilmWords } from '../../../film-names/film-words.ts'
import { likeOf, type PlanLine, withPlanLines } from '../../../requests/index.ts'
import type { ToldStory } from '../../../runs/brief.ts'
import { storyNamed } from '../clips-together/stories-found.ts'
import { isTold, type Planned, plannedBy } from '../clips-wanted/there/planned.ts'
import type { Facts } from '../facts.ts'
import { shareLineOf } from '../topics/topic-shares.ts'
import { ALL_TOPICS } from '../topics/whole-list.ts'
import type { Wish } from '../wish.ts'
import type { FilmShare } from './films-listed.ts'

/** A new clip of a plan, by what it tells or is to be about */
export type NewClip = Planned & { told: ToldStory }

export const newClipsIn = (plan: Wish): NewClip[] =>
  plannedBy(plan).flatMap(({ told, ...each }) => (told ? { ...each, told } : []))

export const isOfFilm = (film: string, { told }: NewClip): boolean =>
  isTold(told)
    ? filmWordOf(told.mediaId) === film
    : (told.topics ?? []).some((topic) => filmWordsIn(topic).includes(film))

const isStory = (topic: string): boolean =>
  likeOf(topic) === undefined && topic !== filmWordsIn(topic)[0]

/** A story that is named is told in one of the films, whether somebody says in which or not. */
export function withOwnFilm(clip: NewClip, facts: Facts): NewClip {
  const [topic] = clip.told.topics ?? []
  if (!topic || isTold(clip.told) || !isStory(topic) || filmWordsIn(topic).length > 0) return clip
  const story = storyNamed(topic, facts)
  const topics = [`${topic} of ${filmWordOf(story?.mediaId ?? '')}`]
  return story ? { ...clip, told: { ...clip.told, topics } } : clip
}

/** Whether any story will do, or any of a kind */
export const isOfAnyStory = ({ told }: NewClip): boolean => !told.topics?.some(isStory)

/** "Funny ones" and "the penguins" of a film */
function topicWithin(film: string, { told }: NewClip): string {
  const topic = told.topics?.map(withoutFilmWords).find(Boolean)
  const like = topic && likeOf(topic)
  if (like) return `${like} ones about ${film}`
  return topic ? `${topic} of ${film}` : film
}

/** The film of which each new clip is to be: those stay as they are that are of one already. */
function filmsFor(clips: NewClip[], shares: FilmShare[]): Map<string, string> {
  const left = shares.flatMap(({ film, count }) =>
    Array<string>(Math.min(count, clips.length)).fill(film),
  )
  const films = new Map<string, string>()
  const giving = (isMeant: (film: string, clip: NewClip) => boolean): void => {
    for (const clip of clips) {
      const at = films.has(clip.id) ? -1 : left.findIndex((film) => isMeant(film, clip))
      if (at >= 0) films.set(clip.id, left.splice(at, 1)[0]!)
    }
  }
  giving(isOfFilm)
  // "One about the penguins, and one from there"
  const areNamed = !clips.some(isOfAnyStory)
  giving((_, clip) => areNamed || isOfAnyStory(clip))
  return films
}

/** What new clips are about, each thing with their number; all of a film are counted with it, also those of a story there. */
function linesOf(topics: string[], isCountOpen = false): PlanLine[] {
  return [...new Set(topics)].map((phrase) => {
    const isOwn = (topic: string): boolean =>
      topic === phrase || (!isStory(phrase) && isStory(topic) && topic.endsWith(` of ${phrase}`))
    return isCountOpen
      ? ['With', phrase]
      : shareLineOf({ phrase, count: topics.filter(isOwn).length })
  })
}

/** A plan of which some new clips are of these films, whatever they were to show; it may be anything told there. */
export function withFilmsOf(
  plan: Wish,
  clips: NewClip[],
  shares: FilmShare[],
  isOfAny = false,
): Wish {
  const films = filmsFor(clips, shares)
  const news = newClipsIn(plan).map((own) => {
    const clip = clips.find(({ id }) => id === own.id) ?? own
    const film = films.get(clip.id)
    const isMoved = film !== undefined && !isOfFilm(film, clip)
    return {
      told: clip.told,
      isMoved,
      topic: isMoved ? (isOfAny ? film : topicWithin(film, clip)) : clip.told.topics?.[0],
    }
  })
  const topics = news.flatMap(({ topic }) => topic ?? [])
  return {
    ...plan,
    request: withPlanLines(plan.request, [ALL_TOPICS, ...linesOf(topics, plan.isCountOpen)]),
    shows: news.flatMap(({ told, isMoved }) => (isTold(told) && !isMoved ? told : [])),
  }
}
