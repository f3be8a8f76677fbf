import { REPLIES } from '../../assistant/replies.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { type Asked, type Place, type PlanLine, topicOf } from '../../requests/index.ts'
import type { Named } from '../asked/named.ts'
import { type Brief, clipsThat } from '../brief.ts'
import { sharesBeside } from '../choice/new-clips.ts'
import type { Moment } from '../clips/moment.ts'
import { untoldQuestionsIn } from '../film/questions.ts'
import type { RunFilm } from '../film/run-film.ts'
import { sharesFor } from '../film/told-topics.ts'

/** What is changed of a brief that its videos don't hold as it is */
export type Correction = {
  lines: PlanLine[]
  outputs?: number
  remarks?: string[]
  /** What holds of it from now on as if the message had named it */
  named?: Partial<Named>
}

const LONGEST_OF_CLIP_MS = 90_000
const ANYTHING: PlanLine = ['About', 'anything']
const ONLY_NAMED: PlanLine = ['Only', 'what is named']
const LIST = new Intl.ListFormat('en')

/** Clips that tell of several things at once are planned as such. */
function joinedIn(moments: Moment[], { aside }: Asked): Correction | undefined {
  const named = moments.flatMap(({ topics = [] }) => (topics.length > 0 ? [topics] : []))
  const joined = named.filter(({ length }) => length > 1)
  if (joined.length === 0) return undefined
  const lines = named.map((topics): PlanLine => ['Clips about', `1 × ${LIST.format(topics)}`])
  const only: PlanLine[] = aside.length > 0 ? [ONLY_NAMED] : []
  return { lines: [ANYTHING, ...only, ...lines], outputs: moments.length }
}

/** Some of its clips can't be made: what they were to be about goes. */
export function withFewer(
  brief: Brief,
  asked: Asked,
  moments: Moment[],
  film: RunFilm,
): Correction {
  const made = moments.filter(({ isKept }) => !isKept)
  const kept = moments.filter(({ isKept }) => isKept)
  const shares = sharesBeside(sharesFor(brief, asked), kept, film).flatMap((share) => {
    const topic = share.topics.length > 0 ? topicOf(share) : undefined
    const found = made.filter(({ topics }) => topic && topics?.includes(topic.phrase)).length
    return topic ? [{ ...share, topic, found }] : []
  })
  const short = shares.filter(({ found, count }) => found < count)
  if (short.length === 0) {
    const joined = joinedIn(made, asked)
    return joined && kept.length === 0 ? joined : { lines: [], outputs: moments.length }
  }
  // "Three clips. The soup would be wonderful": where it has one, the others may be about anything.
  const loose = short.flatMap(({ topics, found }) =>
    found > 0 ? topics.filter(({ isLoose }) => isLoose) : [],
  )
  if (loose.length > 0)
    return { lines: loose.map(({ phrase }) => ['Clips about', `1 × ${phrase}`]) }
  return {
    lines: short.flatMap(({ topics, topic, found }): PlanLine[] => {
      if (found === 0) return topics.map(({ phrase }) => ['Ending', phrase])
      return shares.length > 1 ? [['Clips about', `${found} × ${topic.phrase}`]] : []
    }),
    outputs: Math.min(brief.outputs - 1, moments.length),
  }
}

/** Who wants more of what was shown already: of a place, of a story, or of anything. */
export function openedFor(brief: Brief, asked: Asked, named: Named): Correction | undefined {
  const { isMore, topic, places } = asked
  const inFilm = places.filter(({ isOut }) => !isOut)
  if (!isMore) return undefined
  // What was shown of a place was all of it, and the next clip is from anywhere.
  if (inFilm.length > 0 && !named.place) {
    const lines = inFilm.map(({ phrase }): PlanLine => ['Ending', phrase])
    return { lines, named: { place: true } }
  }
  if (!topic || named.topic) return undefined
  // Nothing else takes the place of a clip whose story is told.
  if (clipsThat(brief, 'replaced').length > 0) return undefined
  return { lines: [ANYTHING], named: { topic: true } }
}

/** A part that is a clip of its own: it says nothing of the next one, which is about something else. */
const isOfOneClip = ({ isOut, from, to }: Place): boolean =>
  !isOut && from.share === to.share && to.ms - from.ms <= LONGEST_OF_CLIP_MS

/** What a request asks for that its films, or the clips that it names, rule out before anything is looked for */
export function ruledOut(asked: Asked, named: Named, videos: HeardVideo[]): Correction | undefined {
  const questions = untoldQuestionsIn(asked, videos)
  if (questions?.isOut)
    return {
      lines: [['Ending', questions.phrase]],
      remarks: [REPLIES.remarks.questions.leftOut],
    }
  const over = named.topic && !named.place ? asked.places.filter(isOfOneClip) : []
  if (over.length > 0) return { lines: over.map(({ phrase }) => ['Ending', phrase]) }
  // How long others were to be says nothing of a clip that is told by its times.
  const isOfTimes = named.place && named.length === false && asked.places.some(isOfOneClip)
  if (isOfTimes && asked.length && !asked.isSummary) return { lines: [['Lasting', 'as told']] }
  return undefined
}
