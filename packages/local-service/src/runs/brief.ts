import {
  type AgentBrief,
  agentBriefSchema,
  doesAnything,
  type ForeseenResult,
  MOST_OUTPUTS,
  type PlannedClip,
} from '@kavrix/service-records'

import type { Part, Stretch } from '../choosing/index.ts'
import { EDIT_STYLES, type EditStyleId } from '../drawing/edit-styles.ts'
import { Refusal } from '../server/answer.ts'

export type { JoinedClip, PlannedClip } from '@kavrix/service-records'

export type Goal = AgentBrief['goal']

/** Whether a plan makes it, and it neither stays nor goes. */
export const isMade = ({ becomes }: PlannedClip): boolean =>
  becomes === 'changed' || becomes === 'new' || becomes === 'joined'

/** The clips that are there and of which a plan makes this. */
export const clipsThat = (
  { clips = [] }: { clips?: PlannedClip[] },
  end: PlannedClip['becomes'],
): string[] => clips.flatMap(({ projectId = [], becomes }) => (becomes === end ? projectId : []))

/** What a plan has told of a new clip: the next one tells it again, as far as it is still wanted. */
export type ToldStory = Part & {
  title: string
  score: number | null
  /** Where something of the story is left out between them */
  parts?: Stretch[]
  /** Somebody has chosen just these, whatever length others are to have. */
  isExact?: true
  /** What it was asked for */
  topics?: string[]
  /** A message means just this story by its topic: nobody looks for another one. */
  isMeant?: boolean
}

/** What the assistant proposes: more of it than its card has to know */
export type Brief = Omit<AgentBrief, 'shows'> & {
  /** What its new clips were to show before, in their order */
  shows?: ToldStory[]
}

export const levelOf = ({ level }: Brief) => (level === 'advanced' ? 'advanced' : 'basic')

/** The shape and the length of each clip that a plan makes, and the finished one that it shows anew. */
export const looksOf = ({
  clips = [],
  format,
  outputs,
}: Pick<Brief, 'clips' | 'format' | 'outputs'>) => {
  const own = clips.filter(isMade)
  return Array.from({ length: outputs }, (_, at) => {
    const { projectId, aspect = format.aspect, lasting, isAsLong, cut, joins } = own[at] ?? {}
    return { projectId, aspect, lasting, isAsLong, cut, joins }
  })
}

/** Left to choose, the assistant picks the plainest family. */
export function familyOf({ editStyle }: Brief): EditStyleId | undefined {
  if (!editStyle) return undefined
  return Object.hasOwn(EDIT_STYLES, editStyle.family)
    ? (editStyle.family as EditStyleId)
    : 'minimal'
}

const filmsOfOne = ({ parts, story }: ForeseenResult): string[] =>
  (story?.whole ?? parts).map(({ mediaId }) => mediaId)

/** Whatever is chosen on a card brings its film, unless that is of other films than its plan was. */
function filmsOf({ media, results = [], others = [] }: AgentBrief): string[] {
  const news = [...results, ...others].filter(({ projectId }) => projectId === undefined)
  const isOfMedia = (each: ForeseenResult): boolean =>
    filmsOfOne(each).some((mediaId) => media.includes(mediaId))
  return news.length > 0 && !news.some(isOfMedia)
    ? media
    : [...new Set([...media, ...results.flatMap(filmsOfOne)])]
}

const unsound = (): Refusal => new Refusal(400, 'InvalidAgentBriefException')

/** Without these, another plan than was chosen would be made, and paid. */
const INDISPENSABLE = ['clips', 'resources'] as const

/** A brief that a user changed, once it is sound. Somebody may have emptied it, to tell then what they want. */
export function briefChosenIn(value: unknown): Brief {
  const { data: brief } = agentBriefSchema.safeParse(value)
  if (!brief || brief.outputs < 0 || brief.outputs > MOST_OUTPUTS) throw unsound()
  const sent = value as Partial<AgentBrief>
  if (INDISPENSABLE.some((name) => sent[name] !== undefined && !brief[name])) throw unsound()
  return { ...brief, media: filmsOf(brief) }
}

/** One that a run can follow */
export function briefIn(value: unknown): Brief {
  const brief = briefChosenIn(value)
  if (!doesAnything(brief)) throw unsound()
  return brief
}
