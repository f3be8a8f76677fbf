import {
  askedOf,
  namesTopic,
  wantsNoPauses,
  wantsSummary,
  withoutLengths,
} from '../choosing/index.ts'
import type { Aspect } from '../projects/clip-document.ts'
import type { Brief, Goal } from '../runs/brief.ts'
import type { Message } from './conversation-shelf.ts'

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
  /** It was carried out; whoever names a form now wants something new in the same look. */
  isDone?: boolean
  baseProject?: Brief['baseProject']
}

const PROJECT_HEADER = /^About «[^\n]*» \(project ([^\s,()]+), version (\d+)\):\n/
const LINK = /https?:\/\/\S+/g
const MAX_OUTPUTS = 30
const NUMBER_WORDS = 'one two three four five six seven eight nine ten'.split(' ')
const COUNT = new RegExp(
  String.raw`(?<![\w:])(\d{1,3}|${NUMBER_WORDS.join('|')})(?:\s*$|(?:\s+\w+){0,2}?\s+(?:clip|short|reel|moment|highlight))`,
  'i',
)

const GOALS: [Goal, RegExp][] = [
  ['TEASER', /teaser|trailer|tráiler|bande-annonce/i],
  ['CLIPS', /clip|shorts|\breel|moment|highlight/i],
  ['EDIT', /\bedit|montage|montaggio|\bmont[ae]r?\b/i],
  ['CLIPS', /\bshort\b/i],
]
/** "The best 30 seconds", "the part about money", "find where she talks about money". */
const ONE_CLIP =
  /\b(?:an?|one|the)\s+(?:\w+\s+)?(?:clip|short|reel|part|bit|moment|highlight|passage)\b|\b(?:best|strongest|funniest)\s+(?:\d|half|minute)|\b(?:find|show|get|cut|pull|grab)\b[^.\n]*\b(?:where|when)\b/i
const MANY_CLIPS = /\b(?:clips|shorts|reels|parts|bits|moments|highlights|passages)\b/i
const CAPTIONS = /\b(?:captions?|subtitles?)\b/i
const ASPECTS: [Aspect, RegExp][] = [
  ['16:9', /16:9|horizontal|landscape|\bwide/i],
  ['1:1', /1:1|square/i],
  ['9:16', /9:16|vertical|portrait/i],
]
const LEVELS: [string, RegExp][] = [
  ['advanced', /prof[ei]ss?ion|advanced|avan[czç]/i],
  ['basic', /\bfast\b|quick|basic|r[aá]pid/i],
]
const FAMILIES: [string, RegExp][] = [
  ...['minimal', 'bold', 'info', 'elegant', 'fun', 'aesthetic'].map((family): [string, RegExp] => [
    family,
    new RegExp(String.raw`\b${family}(rmative)?\b`, 'i'),
  ]),
  ['auto', /you (pick|choose)/i],
]

const isOneClip = (text: string): boolean =>
  wantsSummary(text) || (ONE_CLIP.test(text) && !MANY_CLIPS.test(text))

/** Some name no form, and still leave no doubt about it. */
function impliedGoalOf(text: string): Goal | undefined {
  if (isOneClip(text) || MANY_CLIPS.test(text)) return 'CLIPS'
  return wantsNoPauses(text) || CAPTIONS.test(text) ? 'EDIT' : undefined
}

const named = <Value>(table: [Value, RegExp][], text: string): Value | undefined =>
  table.find(([, words]) => words.test(text))?.[0]

function countIn(text: string): number | undefined {
  const word = COUNT.exec(text)?.[1]?.toLowerCase()
  if (!word) return undefined
  return Math.min(MAX_OUTPUTS, Math.max(1, NUMBER_WORDS.indexOf(word) + 1 || Number(word)))
}

/** A request grows by what further messages say of the clips themselves. */
function requestWith({ request, goal, baseProject }: Wish, text: string): string {
  if (baseProject || request === '' || request === text) return request || text
  const isAddition = namesTopic(text) || askedOf(text).length !== undefined || wantsNoPauses(text)
  if (goal) return isAddition ? `${request}\n${text}` : request
  // What was said before the goal was clear still counts.
  const isTelling = namesTopic(request) || askedOf(request).length !== undefined
  return isTelling ? `${request}\n${text}` : text
}

function amended(earlier: Wish, text: string): Wish {
  const header = PROJECT_HEADER.exec(text)
  if (header) {
    const baseProject = { projectId: header[1]!, revision: Number(header[2]) }
    return { request: text.slice(header[0].length), links: [], baseProject }
  }
  // What follows a request that ends in a colon is quoted, like a recording's script.
  const [firstLine = ''] = text.replace(LINK, '').split('\n')
  const isQuoting = firstLine.endsWith(':') && named(GOALS, firstLine) !== undefined
  const words = isQuoting ? firstLine : text.replace(LINK, '')
  const implied = earlier.goal ? undefined : impliedGoalOf(words)
  const goal = named(GOALS, firstLine) ?? named(GOALS, words) ?? implied
  const isNew = goal && (earlier.baseProject || (earlier.goal && goal !== earlier.goal))
  const next = { ...earlier, request: text, count: undefined, links: [], isDone: false }
  const wish: Wish = isNew ? { request: text, links: [] } : goal && earlier.isDone ? next : earlier
  const color = /#[\da-f]{6}\b/i.exec(words)?.[0].toUpperCase()
  return {
    ...wish,
    request: requestWith(wish, text),
    goal: goal ?? wish.goal,
    count: countIn(withoutLengths(words)) ?? wish.count ?? (isOneClip(words) ? 1 : undefined),
    aspect: named(ASPECTS, words) ?? wish.aspect,
    level: named(LEVELS, words) ?? wish.level,
    family: named(FAMILIES, words) ?? wish.family,
    color: color ?? wish.color,
    wantsColor: !color && /colou?r|couleur|\bcor(es)?\b/i.test(words),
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

/** The latest brief, with everything that the person has written since. */
export function wishOf(messages: Message[]): Wish {
  let wish: Wish = { request: '', links: [] }
  for (const { role, parts } of messages) {
    for (const part of parts) {
      if (part.type === 'brief') wish = wishOfBrief(part.brief)
      if (part.type === 'run') wish = { ...wish, isDone: true }
      if (part.type === 'text' && role === 'USER') wish = amended(wish, part.text)
    }
  }
  return wish
}
