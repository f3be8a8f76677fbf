import {
  askedOf,
  namesSummary,
  namesTopic,
  wantsSummary,
  withoutLengths,
} from '../choosing/index.ts'
import type { Aspect } from '../projects/clip-document.ts'
import type { Brief, Goal } from '../runs/brief.ts'
import type { Message } from './conversation-shelf.ts'
import { resultNamedIn } from './result-words.ts'
import {
  aspectIn,
  colorIn,
  countIn,
  countStepIn,
  familyIn,
  goalIn,
  impliedGoalOf,
  isOneClip,
  lengthStepIn,
  levelIn,
  namesWholeVideo,
  speaksOfColor,
  type Step,
  wantsTidying,
} from './wish-words.ts'

type Steps = { length?: Step; count?: Step }

/** What a person has asked for so far, read from their words by keywords. */
export type Wish = {
  request: string
  goal?: Goal
  count?: number
  aspect?: Aspect
  level?: string
  family?: string
  color?: string
  /** The latest text speaks of colour and names none. */
  wantsColor?: boolean
  links: string[]
  /** What the latest text wants shorter or longer, fewer or more. */
  steps?: Steps
  /** It was carried out; whoever names a form now wants something new in the same look. */
  isDone?: boolean
  /** What the latest results were made as. */
  made?: Goal
  baseProject?: Brief['baseProject']
}

const PROJECT_HEADER = /^About «[^\n]*» \(project ([^\s,()]+), version (\d+)\):\n/
const LINK = /https?:\/\/\S+/g

const firstLineOf = (text: string): string => text.replace(LINK, '').split('\n')[0]!

/** What follows a request that ends in a colon is quoted, like a recording's script. */
const isQuoting = (text: string): boolean =>
  firstLineOf(text).trimEnd().endsWith(':') && goalIn(firstLineOf(text)) !== undefined

const ownWordsIn = (text: string): string =>
  isQuoting(text) ? firstLineOf(text) : text.replace(LINK, '')

/** A quoted script stays the last thing in a request. */
export const withAddition = (request: string, text: string): string =>
  isQuoting(request) ? `${text}. ${request}` : `${request}\n${text}`

/** A request grows by what further messages say of the clips themselves. */
function requestWith({ request, goal, baseProject }: Wish, text: string): string {
  if (baseProject || request === '' || request === text) return request || text
  const isAddition = namesTopic(text) || askedOf(text).length !== undefined || wantsTidying(text)
  if (goal) return isAddition ? withAddition(request, text) : request
  // What was said before the goal was clear still counts.
  const isTelling = namesTopic(request) || askedOf(request).length !== undefined
  return isTelling ? `${request}\n${text}` : text
}

function stepsIn(text: string): Steps | undefined {
  const length = askedOf(text).length ? undefined : lengthStepIn(text)
  const count = countIn(withoutLengths(text)) ? undefined : countStepIn(text)
  return length || count ? { length, count } : undefined
}

function goalAfter({ goal }: Wish, words: string): Goal | undefined {
  const isOpen = !goal || wantsNewSummary(goal, words) || namesWholeVideo(words)
  return goalIn(firstLineOf(words)) ?? goalIn(words) ?? (isOpen ? impliedGoalOf(words) : undefined)
}

/** A whole video that is to be shorter becomes one too. */
const wantsNewSummary = (goal: Goal | undefined, words: string): boolean =>
  namesSummary(words) || (goal === 'EDIT' && wantsSummary(words))

/** What of an earlier wish still counts for somebody who names a goal now. */
function keptOf(earlier: Wish, goal: Goal, text: string): Wish {
  const { made, baseProject } = earlier
  if (baseProject || (earlier.goal && goal !== earlier.goal)) {
    // "Make it shorter" says nothing against what was to be cut out of it.
    const isShortening = earlier.goal === 'EDIT' && wantsSummary(text) && !namesSummary(text)
    const request = isShortening ? withAddition(earlier.request, text) : text
    return { request, goal, links: [], made }
  }
  const isFollowing = earlier.isDone || (earlier.goal && namesSummary(text))
  if (!isFollowing || stepsIn(text)) return earlier
  return { ...earlier, request: text, count: undefined, links: [], isDone: false }
}

function amended(earlier: Wish, text: string): Wish {
  const header = PROJECT_HEADER.exec(text)
  if (header) {
    const baseProject = { projectId: header[1]!, revision: Number(header[2]) }
    return { request: text.slice(header[0].length), links: [], baseProject }
  }
  if (earlier.made && resultNamedIn(text) !== undefined) {
    return { ...earlier, steps: undefined, wantsColor: false }
  }
  const words = ownWordsIn(text)
  const goal = goalAfter(earlier, words)
  const wish = goal ? keptOf(earlier, goal, text) : earlier
  const color = colorIn(words)
  return {
    ...wish,
    request: requestWith(wish, text),
    goal: goal ?? wish.goal,
    count: countIn(withoutLengths(words)) ?? wish.count ?? (isOneClip(words) ? 1 : undefined),
    aspect: aspectIn(words) ?? wish.aspect,
    level: levelIn(words) ?? wish.level,
    family: familyIn(words) ?? wish.family,
    color: color ?? wish.color,
    wantsColor: !color && speaksOfColor(words),
    steps: earlier.goal && stepsIn(words),
    links: [...new Set([...wish.links, ...(text.match(LINK) ?? [])])],
  }
}

const wishOfBrief = (brief: Brief): Wish => ({
  request: brief.request,
  goal: brief.goal,
  count: brief.outputs,
  aspect: brief.format.aspect,
  level: brief.level,
  family: brief.editStyle?.family ?? 'auto',
  color: brief.style?.colors?.[0],
  links: brief.refs?.links?.map(({ url }) => url) ?? [],
  baseProject: brief.baseProject,
})

/** What the person has written last; nothing if they only sent files. */
export function latestTextIn(messages: Message[]): string {
  const parts = messages.findLast(({ role }) => role === 'USER')?.parts ?? []
  return parts
    .map((part) => (part.type === 'text' ? part.text : ''))
    .join('\n')
    .trim()
}

/** The latest brief, with everything that the person has written since. */
export function wishOf(messages: Message[]): Wish {
  let wish: Wish = { request: '', links: [] }
  for (const { role, parts } of messages) {
    for (const part of parts) {
      if (part.type === 'brief') wish = { ...wishOfBrief(part.brief), made: wish.made }
      if (part.type === 'run') wish = { ...wish, isDone: true }
      if (part.type === 'projects') wish = { ...wish, made: wish.goal }
      if (part.type === 'text' && role === 'USER') wish = amended(wish, part.text)
    }
  }
  return wish
}
